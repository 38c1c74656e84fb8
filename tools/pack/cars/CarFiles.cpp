#include "tools/pack/cars/CarFiles.h"

#include <cstdio>

#include "engine/base/Text.h"
#include "engine/render/MeshFile.h"
#include "tools/pack/cars/CarBuilder.h"
#include "tools/pack/cars/CarPicture.h"

using namespace engine;

namespace cars {

namespace {

struct Level {
    CarDetailLevel detail;
    const char* mark;  ///< in the names of files
};
/// Near and far models take turns at this distance.
constexpr const char *nearOnly = ", \"shownUntil\": 45", *farOnly = ", \"shownFrom\": 45, \"castsShadows\": false",
                     *atAnyDistance = ", \"shownUntil\": 0";
constexpr Level far{CarDetailLevel::Far, "_Far"}, race{CarDetailLevel::Race, ""}, garage{CarDetailLevel::Garage, "_High"};

/// How each type of paint shines, with its letter in the names of materials.
struct Finish { const char *letter, *values; };
constexpr Finish finishes[] = {
    {"Q", R"("_Smoothness": 0.8)"},
    {"J", R"("_Smoothness": 0.95, "_Metal": 0.25)"},
    {"Y", R"("_Smoothness": 0.12)"},
    {"D", R"("_Smoothness": 1, "_Metal": 0.9)"},
};

std::string Number(size_t index) {
    char text[16];
    std::snprintf(text, sizeof text, "_%03zu", index + 1);
    return text;
}
std::string List(Vector3 v) { return "[" + ToText(v.x) + ", " + ToText(v.y) + ", " + ToText(v.z) + "]"; }

class CarFiles {
public:
    CarFiles(const SourceFile& source, const CarShape& shape)
        : bundle(source.bundle), name(source.name.substr(0, source.name.find('.'))), shape(shape) {}

    std::vector<PackedFile> Make() {
        AddPictures();
        AddMaterials();
        for (const Level& level : {race, far, garage}) {
            AddMeshes(level);
            if (level.detail != CarDetailLevel::Far) AddChoices(level);
        }
        Put(name + "_Model.json", "{ \"use\": \"car/common:RaceCar\", \"children\": [\n" + LevelObject(0, race) + ",\n" + LevelObject(1, far) + ",\n" +
                                      Surroundings() + "] }");
        Put(name + "_high.json", "{ \"use\": \"" + name + "\", \"children\": [\n" + HighLevelObject() + ",\n{ \"name\": \"LOD1\", \"active\": false }] }");
        return std::move(files);
    }

private:
    void Put(const std::string& file, std::string bytes) { files.push_back({bundle, file, std::move(bytes)}); }
    void PutMesh(const std::string& file, const CarTriangles& triangles, CarPiece piece) {
        if (auto mesh = triangles.MakeMesh(piece)) Put(file + ".mesh", WriteMesh(*mesh));
        else Put(file + ".mesh", WriteMesh(Mesh()));
    }

    void AddPictures() {
        Put(name + "_Paint.png", DrawCarPicture(shape.paintwork, CarPictureKind::Paintwork, 1024)->ToPng());
        Put(name + "_Paint_High.png", DrawCarPicture(shape.paintwork, CarPictureKind::Paintwork, 2048)->ToPng());
        Put(name + "_Body_E.png", DrawCarPicture(shape.paintwork, CarPictureKind::Glow, 512)->ToPng());
        for (size_t i = 0; i < shape.decals.size(); ++i)
            Put(name + "_Decal" + Number(i) + ".png", DrawCarPicture(shape.decals[i].strokes, CarPictureKind::Decal, 1024)->ToPng());
    }

    void AddMaterials() {
        for (const Level& level : {race, garage})
            for (const Finish& finish : finishes) {
                std::string material = std::string(R"({ "shader": "Car/Paint", "values": { "_MainTex": ")") + name + "_Paint" + level.mark + "\", " +
                                       finish.values + " } }";
                Put(name + "_Body_" + finish.letter + level.mark + ".mat.json", material);
                for (size_t i = 0; i < shape.covers.size(); ++i)
                    Put(name + "_Cover_" + finish.letter + Number(i) + level.mark + ".mat.json", material);
                for (size_t i = 0; i < shape.spoilers.size(); ++i)
                    Put(name + "_Spoiler_" + finish.letter + Number(i) + level.mark + ".mat.json", material);
            }
        Put(name + "_Glass.mat.json", R"({ "shader": "Car/Glass" })");
        Put(name + "_Trim.mat.json", R"({ "shader": "Car/Trim" })");
    }

    void AddMeshes(const Level& level) {
        CarTriangles car = BuildCar(shape, level.detail);
        for (auto [piece, part] : {std::pair{CarPiece::Body, "_Body"}, {CarPiece::Glass, "_Glass"}, {CarPiece::Mirror, "_Mirror"}, {CarPiece::Trim, "_Together"}})
            PutMesh(name + part + level.mark, car, piece);
        if (level.detail == CarDetailLevel::Far) {
            PutMesh(name + "_Cover" + level.mark, car, CarPiece::Cover);
            PutMesh(name + "_Spoiler" + level.mark, car, CarPiece::Spoiler);
        }
    }

    /// Bonnets, spoilers and wheels, each a template of its own.
    void AddChoices(const Level& level) {
        const std::string range = level.detail == CarDetailLevel::Garage ? "" : nearOnly;
        auto put = [&](const std::string& file, const std::string& child, const std::string& material) {
            Put(file + ".json", "{ \"layer\": \"Car\", \"children\": [ " + Shown(child, file, material, range) + " ] }");
        };
        for (size_t i = 0; i < shape.covers.size(); ++i) {
            std::string file = name + "_Cover" + Number(i) + level.mark;
            PutMesh(file, BuildVariant(shape, level.detail, CarPiece::Cover, shape.covers[i]), CarPiece::Cover);
            put(file, "Cover", name + "_Cover_Q" + Number(i) + level.mark);
        }
        for (size_t i = 0; i < shape.spoilers.size(); ++i) {
            std::string file = name + "_Spoiler" + Number(i) + level.mark;
            PutMesh(file, BuildVariant(shape, level.detail, CarPiece::Spoiler, shape.spoilers[i]), CarPiece::Spoiler);
            put(file, "Spoiler", name + "_Spoiler_Q" + Number(i) + level.mark);
        }
        for (size_t i = 0; i < shape.rims.size(); ++i) {
            std::string file = name + "_Wheel" + Number(i) + level.mark;
            PutMesh(file, BuildWheel(shape, shape.rims[i], level.detail), CarPiece::Wheel);
            Put(file + ".json", Shown("Wheel", file, name + "_Trim"));
        }
    }

    /// An object that shows a mesh.
    std::string Shown(const std::string& object, const std::string& mesh, const std::string& material, const std::string& more = "") const {
        return "{ \"name\": \"" + object + "\", \"layer\": \"Car\", \"components\": [ { \"type\": \"MeshHolder\", \"mesh\": \"" + mesh +
               "\" }, { \"type\": \"MeshRenderer\", \"sharedMaterials\": [\"" + material + "\"]" + more + " } ] }";
    }
    std::string Used(const std::string& object, const std::string& used, const std::string& more = "") const {
        return "{ \"name\": \"" + object + "\", \"use\": \"" + used + "\"" + more + " }";
    }

    std::string LevelObject(int number, const Level& level) const {
        bool isFar = level.detail == CarDetailLevel::Far;
        const std::string range = isFar ? farOnly : nearOnly;
        std::string children;
        auto add = [&](const std::string& child) { children += (children.empty() ? "  " : ",\n  ") + child; };
        add(Shown("Body", name + "_Body" + level.mark, name + "_Body_Q", range));
        add(Shown("Glass", name + "_Glass" + level.mark, name + "_Glass", range));
        add(Shown("Together", name + "_Together" + level.mark, name + "_Trim", range));
        if (isFar) {
            add("{ \"name\": \"Cover\", \"children\": [ " + Shown("Cover", name + "_Cover_Far", name + "_Body_Q", range) + " ] }");
            add("{ \"name\": \"Spoiler\", \"children\": [ " + Shown("Spoiler", name + "_Spoiler_Far", name + "_Body_Q", range) + " ] }");
        } else {
            add(Shown("Mirror", name + "_Mirror", name + "_Body_Q", range));
            add(Used("Cover", name + "_Cover_001"));
            add(Used("Spoiler", name + "_Spoiler_001"));
            for (auto& wheel : Wheels("")) add(wheel);
        }
        return "{ \"name\": \"LOD" + ToText(number) + "\", \"children\": [\n" + children + " ] }";
    }

    std::vector<std::string> Wheels(const std::string& mark) const {
        std::vector<std::string> wheels;
        for (const char* place : {"FL", "FR", "BL", "BR"}) {
            bool isLeft = place[1] == 'L';
            Vector3 at{isLeft ? -shape.wheel.track : shape.wheel.track, shape.wheel.radius, place[0] == 'F' ? shape.wheel.front : shape.wheel.rear};
            wheels.push_back(std::string("{ \"name\": \"Wheel_") + place + "\", \"position\": " + List(at) + ", \"children\": [ " +
                             Used("Wheel", name + "_Wheel_001" + mark, isLeft ? "" : ", \"rotation\": [0, 180, 0]") + " ] }");
        }
        return wheels;
    }

    /// The garage's model is the race's with finer meshes.
    std::string HighLevelObject() const {
        std::string children;
        auto fine = [&](const std::string& object, const std::string& mesh, const std::string& material) {
            children += (children.empty() ? "  " : ",\n  ") + Shown(object, mesh, material, atAnyDistance);
        };
        fine("Body", name + "_Body_High", name + "_Body_Q_High");
        fine("Mirror", name + "_Mirror_High", name + "_Body_Q_High");
        fine("Glass", name + "_Glass_High", name + "_Glass");
        fine("Together", name + "_Together_High", name + "_Trim");
        auto finer = [&](const std::string& object, const std::string& child, const std::string& mesh, const std::string& material, bool isPaint) {
            children += ",\n  { \"name\": \"" + object + "\", \"children\": [ " + Shown(child, mesh, isPaint ? material : name + "_Trim", atAnyDistance) + " ] }";
        };
        finer("Cover", "Cover", name + "_Cover_001_High", name + "_Cover_Q_001_High", true);
        finer("Spoiler", "Spoiler", name + "_Spoiler_001_High", name + "_Spoiler_Q_001_High", true);
        for (const char* place : {"FL", "FR", "BL", "BR"}) finer(std::string("Wheel_") + place, "Wheel", name + "_Wheel_001_High", "", false);
        return "{ \"name\": \"LOD0\", \"children\": [\n" + children + " ] }";
    }

    /// Mounts for effects, lights, the spot below the car.
    std::string Surroundings() const {
        std::string mounts;
        for (auto& [mount, at] : shape.mounts)
            mounts += (mounts.empty() ? "" : ", ") + ("{ \"name\": \"" + mount + "\", \"position\": " + List(at) + " }");
        float nose = shape.lines[size_t(shape.topLine)].points.front().x, tail = shape.lines[size_t(shape.topLine)].points.back().x;
        return "{ \"name\": \"FXModules\", \"children\": [\n"
               "  { \"name\": \"FX_Dummy\", \"children\": [ " + mounts + " ] },\n"
               "  { \"name\": \"Front_Spotlight\", \"active\": false, \"position\": " + List({0, 0.65f, nose}) + ", \"rotation\": [6, 0, 0],\n"
               "    \"components\": [ { \"type\": \"Light\", \"kind\": \"Spot\", \"range\": 40, \"spotAngle\": 70, \"intensity\": 1.2 } ] } ] },\n"
               "{ \"name\": \"Car_Shadow\", \"use\": \"car/common:CarShadow\", \"position\": " + List({0, 0.03f, (nose + tail) / 2}) +
               ", \"scale\": [" + ToText(shape.wheel.face * 2.5f) + ", " + ToText((nose - tail) * 1.16f) + ", 1] },\n"
               "{ \"name\": \"RearviewMirror\", \"use\": \"car/common:RearviewMirror\", \"position\": " + List({0, 1.05f, tail + 0.4f}) + " }";
    }

    std::string bundle, name;
    const CarShape& shape;
    std::vector<PackedFile> files;
};

}  // namespace

std::vector<PackedFile> ConvertCar(const SourceFile& source) {
    CarShape shape = ReadCarShape(source.bytes);
    return CarFiles(source, shape).Make();
}

}  // namespace cars
