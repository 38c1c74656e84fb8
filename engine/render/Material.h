// A shader with its values. Values that the shader does not declare are kept and harmless.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Shader.h"

namespace engine {

class Texture;

class Material final : public Asset {
public:
    static void Describe(ClassDescription<Material>& about);

    Material() = default;
    explicit Material(std::shared_ptr<Shader> shader);
    static std::shared_ptr<Material> Make(std::string_view shaderName);  ///< of an unknown one: a plain, unlit material
    static std::shared_ptr<Material> MakePlainUi();                      ///< what the interface is drawn with
    std::shared_ptr<Material> Copy() const;
    void CopyValuesFrom(const Material& other);  ///< values, keywords, queue; the shader stays

    const std::shared_ptr<engine::Shader>& Shader() const { return shader; }
    void SetShader(std::shared_ptr<engine::Shader> newShader);

    // values by name; reading one that was not set gives the shader's
    bool HasProperty(std::string_view name) const { return shader && shader->HasProperty(name); }
    float GetFloat(std::string_view name) const { return GetVector(name).x; }
    int GetInt(std::string_view name) const { return int(GetFloat(name)); }
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;
    void SetFloat(std::string_view name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetInt(std::string_view name, int value) { SetFloat(name, float(value)); }
    void SetVector(std::string_view name, Vector4 value);
    void SetColor(std::string_view name, Color value) { SetVector(name, {value.r, value.g, value.b, value.a}); }
    void SetMatrix(std::string_view name, const Matrix4& value);
    void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);

    // the usual ones
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color color) { SetColor("_Color", color); }
    std::shared_ptr<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

    bool HasKeyword(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool isOn);
    void EnableKeyword(std::string_view keyword) { SetKeyword(keyword, true); }
    void DisableKeyword(std::string_view keyword) { SetKeyword(keyword, false); }
    const std::vector<std::string>& Keywords() const { return keywords; }

    std::string Tag(const std::string& tag) const;  ///< its own, else the shader's; empty when neither has it
    void SetOverrideTag(const std::string& tag, std::string value) { tags[tag] = std::move(value); }

    int RenderQueue() const;                                 ///< below 3000 is opaque
    void SetRenderQueue(int queue) { renderQueue = queue; }  ///< -1: the shader's
    /// The shader's, with "_SrcBlend", "_DstBlend" and "_ZWrite" of this material in force where it has them.
    DrawState State(int pass = 0) const;

    // for the renderer
    struct Entry {
        int id;
        Vector4 value;
        std::shared_ptr<Texture> texture;
        std::shared_ptr<Matrix4> matrix;
    };
    const std::vector<Entry>& Entries() const { return entries; }
    const Entry* Find(int id) const;
    uint32_t KeywordBits() const;  ///< of the shader's keywords

private:
    Entry& Slot(std::string_view name);

    std::shared_ptr<engine::Shader> shader;
    std::vector<Entry> entries;
    std::vector<std::string> keywords;
    std::map<std::string, std::string> tags;
    int renderQueue = -1;
    mutable uint32_t keywordBits = 0;
    mutable bool areBitsKnown = false;
};

}  // namespace engine
