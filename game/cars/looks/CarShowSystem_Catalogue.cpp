// The look file, what unlocks its choices, and the questions of garage and shops.
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/classes/Convert.h"
#include "engine/render/Light.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarConfig.h"
#include "game/cars/looks/CarMaterial.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"

namespace {

/// Kinds of choices that can be locked, as unlock texts and the garage number them.
enum LockKind { lockedMaterial = 0, lockedDecal = 2, lockedGlass = 3 };
// Indexed by the kind of choice and used in the error texts of ParseUnlockConfigData. Index 1, the
// colours, has no LockKind of its own, since colours are locked along with their material.
constexpr const char* partNames[] = {"材质", "颜色", "涂装", "玻璃"};
// About 0.7. ReadColor reads no opacity, so all glass of the look file gets this one.
constexpr float glassAlpha = 178.0f / 255;

using Table = std::shared_ptr<ScriptValue>;

// Null when the key is missing, holds something other than a table, or holds a function, which
// arrives in the same type as a table.
Table TableAt(const ScriptValue& table, const Value& key) {
    Value found = table.Get(key);
    auto* inner = found.As<Table>();
    return inner && !(*inner)->IsFunction() ? *inner : nullptr;
}
void ReadText(const ScriptValue& table, const char* key, std::string& to) {
    // A missing key leaves the text as it was.
    if (Value found = table.Get(key); !found.IsNone()) to = Convert<std::string>::From(found, nullptr);
}
/// Components that the file leaves out stay as they are.
void ReadColor(const ScriptValue& table, const std::string& prefix, Color& to) {
    // With prefix "" the keys are R, G and B, with "F" they are FR, FG and FB. Values count from 0
    // to 255 and lose their fraction first: 127.9 becomes 127 / 255, about 0.498.
    for (auto [key, component] : {std::pair{"R", &to.r}, {"G", &to.g}, {"B", &to.b}})
        if (Value found = table.Get(prefix + key); !found.IsNone()) *component = float(int(NumberOf(found))) / 255;
}

/// Lists are written from key 0, so that one of length n holds n + 1 entries.
template <class T, class Call>
void ReadList(const ScriptValue& look, const char* key, std::vector<T>& to, Call&& read) {
    Table list = TableAt(look, key);
    if (!list) return;
    // A length of 2 means keys 0, 1 and 2, hence three entries. Without the list the target keeps
    // what it had.
    to.assign(list->Length() + 1, {});
    // An entry that is not a table keeps its initial values but also its place, so indexes go on
    // matching the keys of the file.
    for (size_t i = 0; i < to.size(); ++i)
        if (Table entry = TableAt(*list, int64_t(i))) read(int(i), *entry, to[i]);
}
// Counts as ReadList does, one more than the length, but gives 0 for a missing list. It serves
// lists of which only the number of choices is needed.
int CountOf(const ScriptValue& look, const char* key) {
    Table list = TableAt(look, key);
    return list ? int(list->Length()) + 1 : 0;
}

template <class T>
const T* At(const std::vector<T>& list, int index) {
    // Indexes come from scripts, tables and look data, so the lookups here go through this check
    // and handle null. The pointer holds only as long as the list is not changed.
    return index >= 0 && index < int(list.size()) ? &list[index] : nullptr;
}
const CarPaintColorConfig* ColorOf(const CarConfig* config, int material, int color) {
    const CarMaterialConfig* found = config ? At(config->carMaterials, material) : nullptr;
    return found ? At(found->carColors, color) : nullptr;
}
template <class T>
int LockOf(const std::vector<T>& list, int index) {
    const T* found = At(list, index);
    // 0 stands for an index outside the list.
    return found ? found->lockId : 0;
}

}  // namespace

// --- reading --------------------------------------------------------------------------------------------------------

void CarShowSystem::SetDefaultConfig() {
    // The order is that of the look slots: 0 material, 1 colour, 2 decal, 3 glass, 4 cover, 5
    // spoiler, 6 wheels. A car without a row keeps 0 in all of them.
    if (const carPaintDefaultData* row = ExcelData::Instance()->carPaintDefaultDataDic.Find(carScript->CarId))
        carDefault = {row->m_material, row->m_color,    row->m_ainttexture, row->m_glass,
                      row->m_covers,   row->m_spoilers, row->m_wheels};
}

void CarShowSystem::LoadFromConfig() {
    try {
        auto results =
            LuaManager::instance()->DoFile("car/" + carScript->CarPrefab, "CarPaint_" + carScript->CarPrefab);
        // A script that returns nothing leaves both the catalogue and the present look untouched.
        if (results.empty()) return;
        auto* look = results[0].As<Table>();
        // Only a table with a foreign id counts as another car's. If the result is no table at
        // all, the default material type is still taken over below, just without a catalogue.
        bool isOfAnotherCar = look && !(*look)->IsFunction() && !ReadLookTable(**look);
        if (!isOfAnotherCar) {
            SetUnlockConfig();
            // The type indexes the array of material sets without a further check, so a default
            // outside the range is brought to the nearest valid type.
            curOutlookData.materialType = std::clamp(carDefault[0], 0, int(CarMaterialType::Max) - 1);
        }
    } catch (const Error&) {  // the car keeps the look of its model
        Log::CurrentException("CarPaint_" + carScript->CarPrefab);
    }
    // Reached after success and after an error alike. The results went out of scope with the try
    // block, so the table is no longer held from here.
    LuaManager::instance()->LuaGC();
}

bool CarShowSystem::ReadLookTable(const ScriptValue& look) {
    // The id is compared as text, 1001 with "1001". A file without an id is accepted.
    if (Value id = look.Get("id"); !id.IsNone() && ToText(WholeNumberOf(id)) != carScript->CarPrefab) {
        Log::Error("lua car config's id is not same as current carid:" + ToText(carScript->CarId));
        return false;
    }
    // Filled aside and handed over at the end, so an error thrown while reading leaves no
    // half-read catalogue behind.
    auto config = std::make_unique<CarConfig>();
    Table materials = TableAt(look, "materials");
    if (!materials || materials->Length() < 1) {
        Log::Error("CarPaint_" + carScript->CarPrefab + " has no \"materials\": the car keeps the look of its model");
        // True because the file is this car's own. carConfig stays empty, so the questions answer
        // 0 or an empty text and SetCarOutlookData changes nothing.
        return true;
    }
    ReadList(look, "materials", config->carMaterials,
             [&](int index, const ScriptValue& entry, CarMaterialConfig& material) {
                 material.isDefault = index == carDefault[0];
                 ReadText(entry, "name", material.materialName);
                 ReadList(entry, "colors", material.carColors,
                          [&](int at, const ScriptValue& from, CarPaintColorConfig& color) {
                              // A colour is the default only within the default material. With
                              // defaults 1 and 2, colour 2 of material 1 is marked, but colour 2
                              // of material 0 is not.
                              color.isDefault = material.isDefault && at == carDefault[1];
                              ReadColor(from, "", color.color);
                              ReadColor(from, "F", color.flakeColor);
                              ReadText(from, "name", color.colorName);
                              ReadText(from, "image", color.imageName);
                          });
             });
    // Each material index is also a slot in carMaterials, which has Max of them. Cutting the list
    // here lets SetCarOutlookData check against CarMaterLength() alone.
    if (config->carMaterials.size() > size_t(CarMaterialType::Max))
        config->carMaterials.resize(size_t(CarMaterialType::Max));
    ReadList(look, "ainttexture", config->carPaintTextures,
             [](int, const ScriptValue& from, CarPaintTextureConfig& decal) {
                 ReadText(from, "name", decal.name);
                 ReadColor(from, "", decal.color);
                 ReadColor(from, "F", decal.paintColor2);
             });
    ReadList(look, "glass", config->glassColors, [&](int index, const ScriptValue& from, CarPaintColorConfig& glass) {
        glass.isDefault = index == carDefault[3];
        ReadColor(from, "", glass.color);
        ReadText(from, "name", glass.colorName);
        glass.color.a = glassAlpha;
    });
    config->coverCount = CountOf(look, "covers");
    config->spoilerCount = CountOf(look, "spoilers");
    config->wheelCount = CountOf(look, "wheels");
    carConfig = std::move(config);
    return true;
}

// --- unlock conditions ----------------------------------------------------------------------------------------------

void CarShowSystem::SetUnlockConfig() {
    const carPaintUnlockData* row = ExcelData::Instance()->carPaintUnlockDataDic.Find(carScript->CarId);
    // Needs the finished catalogue: the locks are written into it, and the colour ranges are
    // checked against it.
    if (!row || !carConfig) return;
    for (const LockInfo& lock :
         ParseUnlockConfigData(row->m_material, lockedMaterial, int(carConfig->carMaterials.size()))) {
        // The parser lets through only ids below the given count and colours that the material
        // has, so the indexes need no second check here.
        carConfig->carMaterials[lock.id].lockId = lock.condition;
        for (int color : lock.viewIds) carConfig->carMaterials[lock.id].carColors[color].lockId = lock.condition;
    }
    for (const LockInfo& lock :
         ParseUnlockConfigData(row->m_ainttexture, lockedDecal, int(carConfig->carPaintTextures.size())))
        carConfig->carPaintTextures[lock.id].lockId = lock.condition;
    for (const LockInfo& lock : ParseUnlockConfigData(row->m_glass, lockedGlass, int(carConfig->glassColors.size())))
        carConfig->glassColors[lock.id].lockId = lock.condition;
}

/// Entries "choice#condition" or "choice#condition#from-to", separated by ";".
std::vector<CarShowSystem::LockInfo> CarShowSystem::ParseUnlockConfigData(const std::string& config, int type,
                                                                          int listCount) const {
    // "2#15#0-3;4#7" gives two locks: choice 2 needs condition 15, and so do its colours 0 to 3,
    // while choice 4 needs condition 7 and names no colours.
    std::vector<LockInfo> locks;
    for (const std::string& entry : Split(config, ';')) {
        std::vector<std::string> fields = Split(entry, '#');
        // Pieces without a "#" are skipped without a message, an empty piece among them.
        if (fields.size() < 2) continue;
        auto complain = [&](const char* what) {
            const char* kind = type >= 0 && type < int(std::size(partNames)) ? partNames[type] : "";
            Log::Error(std::string("外观解锁【") + kind +
                       "】信息配置有误 ,carId is:" + ToText(carScript ? carScript->CarId : 0) + "," + entry + what);
        };
        LockInfo lock;
        lock.id = int(ParseInt(fields[0]).value_or(-1));
        // -1 is an accepted condition, so a number that cannot be read becomes -2 to fail the
        // check below.
        lock.condition = int(ParseInt(fields[1]).value_or(-2));
        if (lock.id < 0 || lock.id >= listCount || lock.condition < -1) {
            complain(",无法解析配置");
            continue;
        }
        if (fields.size() > 2) {
            std::vector<std::string> range = Split(fields[2], '-');
            if (range.size() < 2) {
                complain(",颜色配置有误");
                continue;
            }
            // The cap bounds the loop, and with it the number of messages, to 1001 rounds:
            // "0-5000" ends at 1000. An upper end below the lower one gives no colours.
            int from = int(ParseInt(range[0]).value_or(-1)),
                to = std::min(int(ParseInt(range[1]).value_or(-1)), from + 1000);
            // Without a catalogue there are 0 colours, so each colour of the range is reported.
            int colors = carConfig ? carConfig->GetColorLength(lock.id) : 0;
            for (int color = from; color <= to; ++color) {
                // Bad colours are dropped one by one and the lock itself stays. For a material
                // with 5 colours, "3-6" keeps 3 and 4 and reports 5 and 6.
                if (color < 0 || color >= colors) complain(",颜色配置有误");
                else lock.viewIds.push_back(color);
            }
        }
        locks.push_back(std::move(lock));
    }
    return locks;
}

int CarShowSystem::GetPaintLockId(int partType, int id, int id2) const {
    if (!carConfig) return 0;
    if (partType != lockedMaterial) return GetSingleCondition(partType, id, id2);
    const CarMaterialConfig* material = At(carConfig->carMaterials, id);
    if (!material) return 0;
    // The lock of the colour counts where that colour exists; any other id2, such as -1, asks for
    // the lock of the material itself.
    return At(material->carColors, id2) ? material->carColors[id2].lockId : material->lockId;
}

// For materials this answers for the colour alone and gives 0 when the colour does not exist,
// where GetPaintLockId falls back to the material.
int CarShowSystem::GetSingleCondition(int partIdx, int idx, int idx2) const {
    if (!carConfig) return 0;
    if (partIdx == lockedGlass) return LockOf(carConfig->glassColors, idx);
    if (partIdx == lockedDecal) return LockOf(carConfig->carPaintTextures, idx);
    const CarMaterialConfig* material = partIdx == lockedMaterial ? At(carConfig->carMaterials, idx) : nullptr;
    return material ? LockOf(material->carColors, idx2) : 0;
}

// --- questions ------------------------------------------------------------------------------------------------------

int CarShowSystem::GetCarDefault(int index) const {
    return index >= 0 && index < int(carDefault.size()) ? carDefault[index] : 0;
}
int CarShowSystem::CarMaterLength() const { return carConfig ? int(carConfig->carMaterials.size()) : 0; }
int CarShowSystem::CarColorLength(int material) const { return carConfig ? carConfig->GetColorLength(material) : 0; }
int CarShowSystem::CarWindownLength() const { return carConfig ? int(carConfig->glassColors.size()) : 0; }

std::string CarShowSystem::MaterialName(int mIdx) {
    const CarMaterialConfig* material = carConfig ? At(carConfig->carMaterials, mIdx) : nullptr;
    // The answer is also kept in the member; SetCarOutlookData calls this just for that when the
    // material changes.
    return materialName = material ? material->materialName : "";
}
std::string CarShowSystem::ColourName(int mIdx, int cIdx) {
    const CarPaintColorConfig* color = ColorOf(carConfig.get(), mIdx, cIdx);
    return colourName = color ? color->colorName : "";
}
std::string CarShowSystem::GlassName(int mIdx) {
    const CarPaintColorConfig* glass = carConfig ? At(carConfig->glassColors, mIdx) : nullptr;
    // Shares its member with ColourName, so whichever was asked last is the one kept.
    return colourName = glass ? glass->colorName : "";
}
std::string CarShowSystem::ImageName(int mIdx, int cIdx) {
    const CarPaintColorConfig* color = ColorOf(carConfig.get(), mIdx, cIdx);
    return imageName = color ? color->imageName : "";
}

int CarShowSystem::CurOutlookData(int nIdex) const {
    // These numbers differ from the slots of GetCarDefault, where cover is 4, spoiler 5 and wheels
    // 6.
    return nIdex == 2   ? curOutlookData.coverId
           : nIdex == 5 ? curOutlookData.spoilerId
           : nIdex == 7 ? curOutlookData.wheelId
                        : 0;
}

void CarShowSystem::GetRandomCarPaint(std::span<int> randomCarPoints) const {
    // draw writes without checking, so a span that is too short is refused before anything is
    // written.
    if (randomCarPoints.size() < size_t(CarPartLength::Max)) {
        Log::Error("随机数组参数长度有误");
        return;
    }
    auto draw = [&](CarPartLength slot, int count) {
        return randomCarPoints[int(slot)] = Random::Shared().Range(0, count);
    };
    // Drawn first, because the number of colours to choose from depends on the material.
    int material = draw(CarPartLength::Material, CarMaterLength());
    draw(CarPartLength::Color, CarColorLength(material));
    draw(CarPartLength::Body, carConfig ? int(carConfig->carPaintTextures.size()) : 0);
    draw(CarPartLength::Glass, CarWindownLength());
    draw(CarPartLength::Cover, carConfig ? carConfig->coverCount : 0);
    draw(CarPartLength::Spolier, carConfig ? carConfig->spoilerCount : 0);
    draw(CarPartLength::Wheel, carConfig ? carConfig->wheelCount : 0);
}
