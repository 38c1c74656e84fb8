/*
 * Writes all files of one car from its shape: pictures, materials, meshes, and the templates that
 * put them together for race and garage. ConvertCar reads the shape and hands it to CarFiles,
 * whose steps each append to one list of files. The files find each other only by name, made of
 * the car's name, a part, a number and a mark for the level of detail. A name changed in one step
 * must therefore change in those that refer to it.
 */
#include "tools/pack/cars/CarFiles.h"

#include <cstdio>

#include "engine/assets/Json.h"
#include "engine/render/MeshFile.h"
#include "tools/pack/cars/CarBuilder.h"
#include "tools/pack/cars/CarPicture.h"
#include "tools/track/SceneText.h"

using namespace engine;
using track::ListOf;
using track::MapOf;
using track::ObjectText;

namespace cars {

namespace {

using Fields = std::vector<std::pair<std::string, Value>>;

// The mark is empty for the race, so its files carry the plain names.
struct Level {
    CarDetailLevel detail;
    const char* mark;             ///< in the names of files
    float shownFrom, shownUntil;  ///< m from the camera: near and far models take turns
};
// Ends the race meshes and starts the far ones, so that they change over at the same distance,
// without gap or overlap.
constexpr float nearRange = 45;
constexpr Level race{CarDetailLevel::Race, "", 0, nearRange}, far{CarDetailLevel::Far, "_Far", nearRange, 0},
    garage{CarDetailLevel::Garage, "_High", 0, 0};

/// How each type of paint shines, with its letter in the names of materials.
struct Finish {
    const char* letter;
    float smoothness, metal;
};
// AddMaterials writes each of these, but the templates refer to "Q" alone, so that letter has to
// stay.
constexpr Finish finishes[] = {{"Q", 0.8f, 0}, {"J", 0.95f, 0.25f}, {"Y", 0.12f, 0}, {"D", 1, 0.9f}};

// AddRaceModel reads the letters by position: the first tells front from back, the second left
// from right.
constexpr const char* wheelPlaces[] = {"FL", "FR", "BL", "BR"};

// Counts from 1 in three digits: "Cover" and 0 give "Cover_001".
std::string Numbered(const std::string& part, size_t index) {
    char text[16];
    std::snprintf(text, sizeof text, "_%03zu", index + 1);
    return part + text;
}
Value PaintOf(Color c) { return ListOf({track::Number(c.r), track::Number(c.g), track::Number(c.b), 0}); }

// Collects the files of one car. It keeps only a reference to the shape, which must live until
// Make is done.
class CarFiles {
public:
    // The car's name ends at the first dot of the file's name, so "abc.car.json" gives "abc".
    CarFiles(const SourceFile& source, const CarShape& shape)
        : bundle(source.bundle), name(source.name.substr(0, source.name.find('.'))), shape(shape) {}

    // Moves the list out at the end, so it is good for one call. The far level gets no choices,
    // because AddMeshes gives it a fixed bonnet and spoiler.
    std::vector<PackedFile> Make() {
        AddPictures();
        AddMaterials();
        for (const Level& level : {race, far, garage}) AddMeshes(level);
        for (const Level& level : {race, garage}) AddChoices(level);
        AddRaceModel();
        AddGarageModel();
        return std::move(files);
    }

private:
    void Put(const std::string& file, std::string bytes) { files.push_back({bundle, name + file, std::move(bytes)}); }
    void PutTemplate(const std::string& file, const ObjectText& root) { Put(file + ".json", WriteJson(root.Text())); }
    // A piece without triangles still gets a file with an empty mesh, because the templates name
    // it regardless.
    void PutMesh(const std::string& file, const CarTriangles& triangles, CarPiece piece) {
        auto mesh = triangles.MakeMesh(piece);
        Put(file + ".mesh", WriteMesh(mesh ? *mesh : Mesh()));
    }

    // --- pictures and materials ---

    void AddPictures() {
        Put("_Paint.png", DrawCarPicture(shape.paintwork, CarPictureKind::Paintwork, 1024)->ToPng());
        // "_High" must match the mark of the garage level, from which AddMaterials forms the
        // picture's name.
        Put("_Paint_High.png", DrawCarPicture(shape.paintwork, CarPictureKind::Paintwork, 2048)->ToPng());
        Put("_Body_E.png", DrawCarPicture(shape.paintwork, CarPictureKind::Glow, 512)->ToPng());
        for (size_t i = 0; i < shape.decals.size(); ++i)
            Put(Numbered("_Decal", i) + ".png",
                DrawCarPicture(shape.decals[i].strokes, CarPictureKind::Decal, 1024)->ToPng());
    }

    /// Body, bonnets and spoilers have one for each type of paint.
    void AddMaterials() {
        // The far models use the race materials, so there are none for them. A car with 2 bonnets
        // and 3 spoilers gets 2 levels x 4 finishes x 6 parts, and with glass and trim 50 files.
        for (const Level& level : {race, garage})
            for (const Finish& finish : finishes) {
                Value values = MapOf({{"_MainTex", name + "_Paint" + level.mark},
                                      {"_CarPaintColor", PaintOf(shape.paint[0])},
                                      {"_paintColor2", PaintOf(shape.paint[1])},
                                      {"_Smoothness", finish.smoothness},
                                      {"_Metal", finish.metal}});
                std::string material = WriteJson(MapOf({{"shader", "Car/Paint"}, {"values", values}}));
                // Body, bonnets and spoilers of one level and finish get the same content under
                // different names. The number stands before the mark, as in "_Cover_Q_001_High",
                // which AddChoices repeats.
                auto put = [&](const std::string& file) { Put(file + level.mark + ".mat.json", material); };
                put(std::string("_Body_") + finish.letter);
                for (size_t i = 0; i < shape.covers.size(); ++i)
                    put(Numbered(std::string("_Cover_") + finish.letter, i));
                for (size_t i = 0; i < shape.spoilers.size(); ++i)
                    put(Numbered(std::string("_Spoiler_") + finish.letter, i));
            }
        // Glass and trim have no mark, as all levels share them.
        Put("_Glass.mat.json", WriteJson(MapOf({{"shader", "Car/Glass"}})));
        Put("_Trim.mat.json", WriteJson(MapOf({{"shader", "Car/Trim"}})));
    }

    // --- meshes ---

    void AddMeshes(const Level& level) {
        // Built once for all its pieces; each mesh then takes only the triangles of its own.
        CarTriangles car = BuildCar(shape, level.detail);
        auto put = [&](const char* part, CarPiece piece) { PutMesh(std::string(part) + level.mark, car, piece); };
        put("_Body", CarPiece::Body);
        put("_Glass", CarPiece::Glass);
        put("_Together", CarPiece::Trim);
        if (level.detail != CarDetailLevel::Far) {
            put("_Mirror", CarPiece::Mirror);
        } else {
            // From afar the first bonnet and spoiler stand for all, and mirrors are left out.
            // Nearer levels get both from AddChoices instead.
            put("_Cover", CarPiece::Cover);
            put("_Spoiler", CarPiece::Spoiler);
        }
    }

    /// Bonnets, spoilers and wheels, each a template of its own.
    void AddChoices(const Level& level) {
        // Mesh and template share a name and differ only in the extension. The names go to Shown
        // without the car's name, which it adds itself.
        auto add = [&](const std::string& part, CarPiece piece, const std::vector<CarVariant>& variants) {
            for (size_t i = 0; i < variants.size(); ++i) {
                std::string file = Numbered("_" + part, i) + level.mark;
                PutMesh(file, BuildVariant(shape, level.detail, piece, variants[i]), piece);
                std::string material = Numbered("_" + part + "_Q", i) + level.mark;
                PutTemplate(file, ObjectText(part).Set("layer", "Car").Child(Shown(part, file, material, level)));
            }
        };
        add("Cover", CarPiece::Cover, shape.covers);
        add("Spoiler", CarPiece::Spoiler, shape.spoilers);
        for (size_t i = 0; i < shape.rims.size(); ++i) {
            std::string file = Numbered("_Wheel", i) + level.mark;
            PutMesh(file, BuildWheel(shape, shape.rims[i], level.detail), CarPiece::Wheel);
            // Passes garage for its range of 0 to 0, so that the race wheel doesn't carry the 45 m
            // limit either.
            PutTemplate(file, Shown("Wheel", file, "_Trim", garage));  // there is no far one
        }
    }

    // --- models ---

    /// An object that shows a mesh.
    ObjectText Shown(const std::string& object, const std::string& mesh, const std::string& material,
                     const Level& level) const {
        // Puts the car's name before mesh and material, so callers leave it out.
        Fields values{{"sharedMaterials", ListOf({name + material})},
                      {"shownFrom", level.shownFrom},
                      {"shownUntil", level.shownUntil}};
        if (level.detail == CarDetailLevel::Far) values.emplace_back("castsShadows", false);
        return ObjectText(object)
            .Set("layer", "Car")
            .Component("MeshHolder", {{"mesh", name + mesh}})
            .Component("MeshRenderer", values);
    }
    // Adds nothing to the name, unlike Shown: callers give the car's name themselves, or a bundle
    // as in "car/common:CarSounds".
    static ObjectText Used(const std::string& object, const std::string& used) {
        return ObjectText(object).Set("use", used);
    }

    void AddRaceModel() {
        ObjectText near("LOD0"), distant("LOD1");
        // The pairs hold pointers, since the loop has to fill the two objects themselves and not
        // copies.
        for (auto [model, level] : {std::pair{&near, race}, {&distant, far}}) {
            auto add = [&](const std::string& part, const std::string& material) {
                model->Child(Shown(part, "_" + part + level.mark, material, level));
            };
            add("Body", "_Body_Q");
            add("Glass", "_Glass");
            add("Together", "_Trim");
        }
        near.Child(Shown("Mirror", "_Mirror", "_Body_Q", race));
        // Near, the part is the template of the first variant, which can be exchanged for another.
        // The far mesh gets a parent of the same name, so both are nested alike.
        for (const std::string part : {"Cover", "Spoiler"}) {
            near.Child(Used(part, Numbered(name + "_" + part, 0)));
            distant.Child(ObjectText(part).Child(Shown(part, "_" + part + far.mark, "_Body_Q", far)));
        }
        for (const std::string place : wheelPlaces) {
            bool isLeft = place[1] == 'L', isFront = place[0] == 'F';
            ObjectText wheel = Used("Wheel", Numbered(name + "_Wheel", 0));
            // BuildWheel makes a left wheel, so the right ones are turned by half to show their
            // outer side.
            if (!isLeft) wheel.Set("rotation", ListOf({0, 180, 0}));
            // Left is negative x. The middle lies one radius up, so the wheel stands on the
            // ground.
            near.Child(ObjectText("Wheel_" + place)
                           .At({isLeft ? -shape.wheel.track : shape.wheel.track, shape.wheel.radius,
                                isFront ? shape.wheel.front : shape.wheel.rear})
                           .Child(wheel));
        }
        ObjectText model(name);
        model.Set("use", "car/common:RaceCar").Child(near).Child(distant);
        AddSurroundings(model);
        PutTemplate("_Model", model);
    }

    /// The race's, with finer meshes.
    void AddGarageModel() {
        ObjectText fine("LOD0");
        auto add = [&](const std::string& part, const std::string& material) {
            fine.Child(Shown(part, "_" + part + garage.mark, material, garage));
        };
        // Only paint has materials of its own for the garage, hence the mark here and none for
        // glass and trim.
        add("Body", std::string("_Body_Q") + garage.mark);
        add("Mirror", std::string("_Body_Q") + garage.mark);
        add("Glass", "_Glass");
        add("Together", "_Trim");
        // Shows the meshes of the first variants directly. Their names must match what AddChoices
        // writes for the garage level.
        for (const std::string part : {"Cover", "Spoiler"})
            fine.Child(ObjectText(part).Child(Shown(part, Numbered("_" + part, 0) + garage.mark,
                                                    Numbered("_" + part + "_Q", 0) + garage.mark, garage)));
        // Gives no place or rotation; only AddRaceModel sets these.
        for (const std::string place : wheelPlaces)
            fine.Child(ObjectText("Wheel_" + place)
                           .Child(Shown("Wheel", Numbered("_Wheel", 0) + garage.mark, "_Trim", garage)));
        // LOD1 appears only to be switched off, so nothing is put into it.
        PutTemplate("_high",
                    ObjectText(name).Set("use", name).Child(fine).Child(ObjectText("LOD1").Set("active", false)));
    }

    /// Mounts for effects, lights, the spot below the car, sounds.
    void AddSurroundings(ObjectText& model) const {
        // Read in the order of the shape, not sorted as in the builder: the top line must run from
        // nose to tail. x is the length here.
        const std::vector<Vector3>& edge = shape.lines[size_t(shape.topLine)].points;
        float nose = edge.front().x, tail = edge.back().x;
        ObjectText mounts("FX_Dummy"), halos("FX_CarLights");
        for (auto& [mount, at] : shape.mounts) {
            mounts.Child(ObjectText(mount).At(at));
            // Mounts whose names start with "Headlight" also get a halo at the same place. All
            // halos hang under one object that starts switched off.
            if (mount.starts_with("Headlight")) halos.Child(Used(mount, "effects/car:fx_headlight").At(at));
        }
        ObjectText beam("Front_Spotlight");
        // Starts switched off, 0.65 m up at the nose and tilted by 6 degrees.
        beam.Set("active", false).At({0, 0.65f, nose}, Quaternion::Euler(6, 0, 0));
        beam.Component("Light", {{"kind", "Spot"}, {"range", 40}, {"spotAngle", 70}, {"intensity", 1.2f}});
        model.Child(ObjectText("FXModules").Child(mounts).Child(beam));
        model.Child(halos.Set("active", false));
        // Turned by 90 degrees to lie flat, so the second scale is its length. With a nose at 2.2,
        // a tail at -2.1 and a wheel face at 0.9 it measures 2.61 by 5.5 m around z = 0.05, and so
        // reaches out beyond the car.
        model.Child(Used("Car_Shadow", "car/common:CarShadow")
                        .At({0, 0.07f, (nose + tail) / 2}, Quaternion::Euler(90, 0, 0))
                        .Set("scale", track::Numbers({shape.wheel.face * 2.9f, (nose - tail) * 1.28f, 1})));
        model.Child(Used("Sounds", "car/common:CarSounds"));
        model.Child(Used("RearviewMirror", "car/common:RearviewMirror").At({0, 1.05f, tail - 0.1f}));
    }

    std::string bundle, name;
    const CarShape& shape;
    std::vector<PackedFile> files;
};

}  // namespace

// The shape is a local that outlives the temporary CarFiles, which only refers to it.
std::vector<PackedFile> ConvertCar(const SourceFile& source) {
    CarShape shape = ReadCarShape(source.bytes);
    return CarFiles(source, shape).Make();
}

}  // namespace cars
