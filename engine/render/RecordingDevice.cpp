/*
 * Stands in for a graphics device and draws nothing: target changes, clears and draw calls become
 * DrawRecord entries in one list, in the order they arrive. The device remembers the latest target
 * and stamps it on each entry. The list belongs to the file and not to a device, so DrawRecord's
 * static functions can empty and read it without knowing which device wrote it.
 */
#include "engine/render/Device.h"
#include "engine/render/DrawList.h"
#include "engine/render/DrawRecord.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"

namespace engine {

namespace {
std::vector<DrawRecord> records;
// Only answers IsOn; the device adds records whatever it says.
bool isOn = false;

std::string NameOf(const Texture* texture) {
    if (!texture) return {};
    // Targets are told apart by id, other textures by name.
    return texture->IsTarget() ? "target " + std::to_string(texture->InstanceId()) : texture->name;
}

class RecordingDevice final : public Device {
public:
    bool Compiles(const Shader&) override { return true; }
    void SetTarget(const DrawTarget& target) override {
        // Set before the record is made, so that the entry shows the new target and not the one
        // before.
        now = target;
        records.push_back(Record(DrawRecord::Kind::Target));
    }
    void Clear(std::optional<Color> color, bool clearsDepth) override {
        DrawRecord record = Record(DrawRecord::Kind::Clear);
        // Without a colour the key is missing, which tells a depth-only clear from one to black.
        if (color) record.values["color"] = {color->r, color->g, color->b, color->a};
        record.values["depth"] = {clearsDepth ? 1.0f : 0.0f, 0, 0, 0};
        records.push_back(record);
    }
    void SetFrame(const FrameValues&) override {}
    void SetShared(int, const Texture*, bool) override {}
    void CopyDepth(const RenderTexture*, const RenderTexture&) override {}
    bool CopiesScreenDepth() override { return true; }
    std::vector<Color32> Read(const RenderTexture*, int width, int height) override {
        // Transparent black in the size asked for, so callers can index it as usual. The cast
        // comes before the product to keep it out of int.
        return std::vector<Color32>(size_t(width) * height, Color32(0, 0, 0, 0));
    }
    void Free(const RenderTexture&) override {}
    std::string Name() const override { return "none"; }

    void Draw(const DrawCall& call) override {
        DrawRecord record = Record(DrawRecord::Kind::Draw);
        record.shader = call.shader->name;
        record.material = call.material ? call.material->name : "";
        record.mesh = call.mesh ? call.mesh->name : call.list ? "list" : "";
        record.pass = call.pass;
        record.queue = call.state.queue;
        record.toWorld = call.toWorld;
        // Three indices make a triangle: a mesh part with 36 counts as 12. A call with neither
        // mesh nor list counts as 1.
        record.triangles = call.mesh   ? call.mesh->triangles[size_t(call.part)].size() / 3
                           : call.list ? call.indexCount / 3
                                       : 1;
        // Bit i of the mask stands for the shader's keyword i: a mask of 5 records the first and
        // the third.
        for (size_t i = 0; i < call.shader->keywords.size(); ++i)
            if (call.keywords >> i & 1) record.keywords.push_back(call.shader->keywords[i]);
        for (const Shader::Property& property : call.shader->properties) {
            const Material::Entry* entry = call.material ? call.material->Find(property.id) : nullptr;
            if (!property.type.starts_with("sampler")) {
                // The material's value wins over the shader's default, so the record shows what
                // the draw would use.
                record.values[property.name] = entry ? entry->value : property.value;
                continue;
            }
            // The texture of the call goes before the material's. A sampler with neither is
            // recorded with an empty name.
            bool isReplaced = call.mainTexture && property.name == "_MainTex";
            record.textures[property.name] = NameOf(isReplaced ? call.mainTexture
                                                    : entry    ? entry->texture.get()
                                                               : nullptr);
        }
        records.push_back(std::move(record));
    }

private:
    DrawRecord Record(DrawRecord::Kind kind) const {
        return {
            .kind = kind, .target = now.color, .width = int(now.viewport.width), .height = int(now.viewport.height)};
    }
    DrawTarget now;
};
}  // namespace

// Both Start and Stop empty the list, so records must be read before Stop; a reference from All
// sees them vanish.
void DrawRecord::Start() { isOn = true, records.clear(); }
void DrawRecord::Stop() { isOn = false, records.clear(); }
bool DrawRecord::IsOn() { return isOn; }
const std::vector<DrawRecord>& DrawRecord::All() { return records; }
std::vector<std::string> DrawRecord::Shaders() {
    std::vector<std::string> shaders;
    // In drawing order, with a shader repeated for each draw that used it.
    for (const DrawRecord& record : records)
        if (record.kind == Kind::Draw) shaders.push_back(record.shader);
    return shaders;
}

std::unique_ptr<Device> MakeRecordingDevice() { return std::make_unique<RecordingDevice>(); }

}  // namespace engine
