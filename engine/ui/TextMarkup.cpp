#include "engine/ui/TextMarkup.h"

#include <string>

#include "engine/base/Text.h"

namespace engine {

namespace {
enum class TagKind { Color, Size, Bold, Italic, Picture };

struct Tag {
    TagKind kind;
    int start, end;  ///< end is one past the '>'
    bool isClosing = false;
    bool isValid = false;  ///< has its partner
    std::string value;
};

struct NamedColor {
    std::string_view name;
    Color32 color;
};
// Red and green are bright enough to be read on dark plates.
const NamedColor namedColors[] = {
    {"white", {255, 255, 255}}, {"black", {0, 0, 0}},      {"red", {255, 96, 80}},      {"green", {84, 214, 122}},
    {"blue", {0, 0, 255}},      {"yellow", {255, 255, 0}}, {"orange", {255, 165, 0}},   {"cyan", {0, 255, 255}},
    {"magenta", {255, 0, 255}}, {"purple", {128, 0, 128}}, {"grey", {128, 128, 128}},   {"gray", {128, 128, 128}},
    {"lime", {0, 255, 0}},      {"brown", {165, 42, 42}},  {"silver", {192, 192, 192}}, {"lightblue", {173, 216, 230}},
    {"navy", {0, 0, 128}},      {"teal", {0, 128, 128}},   {"olive", {128, 128, 0}},    {"maroon", {128, 0, 0}},
};

bool ReadColor(std::string text, Color& color) {
    std::erase(text, '"');
    if (text.starts_with('#')) {
        std::string digits = text.substr(1);
        if (digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) return false;
        if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
        if (digits.size() == 6) digits += "ff";
        if (digits.size() != 8) return false;
        auto bits = uint32_t(std::stoul(digits, nullptr, 16));
        color = Color32(uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits));
        return true;
    }
    std::string lower = ToLower(text);
    for (auto& [name, value] : namedColors)
        if (name == lower) {
            color = value;
            return true;
        }
    return false;
}

/// The number after `name=`, which may stand in quotes; `missing` when there is none.
float Attribute(const std::string& tag, const std::string& name, float missing) {
    size_t at = tag.find(" " + name + "=");
    if (at == std::string::npos) return missing;
    at += name.size() + 2;
    std::string number = tag.substr(at, tag.find_first_of(" />", at) - at);
    std::erase_if(number, [](char c) { return c == '"' || c == '%'; });
    return float(ParseNumber(number).value_or(missing));
}

bool ReadTag(std::u16string_view text, int start, Tag& tag) {
    size_t end = text.find(u'>', start);
    if (end == std::u16string_view::npos) return false;
    std::u16string_view inside = text.substr(start + 1, end - start - 1);
    if (inside.empty() || inside.find(u'<') != std::u16string_view::npos) return false;
    tag = {.kind = TagKind::Color, .start = start, .end = int(end) + 1};
    tag.isClosing = inside[0] == u'/';
    if (tag.isClosing) inside.remove_prefix(1);
    auto is = [&](std::u16string_view name, TagKind kind, bool hasValue) {
        if (!inside.starts_with(name)) return false;
        std::u16string_view rest = inside.substr(name.size());
        bool wantsValue = hasValue && !tag.isClosing;
        if (wantsValue ? !rest.starts_with(u'=') : !rest.empty()) return false;
        tag.kind = kind;
        if (wantsValue) tag.value = ToUtf8(rest.substr(1));
        return true;
    };
    if (is(u"b", TagKind::Bold, false) || is(u"i", TagKind::Italic, false)) return true;
    if (is(u"size", TagKind::Size, true)) return tag.isClosing || ParseInt(tag.value).value_or(0) > 0;
    Color color;
    if (is(u"color", TagKind::Color, true)) return tag.isClosing || ReadColor(tag.value, color);
    if (!tag.isClosing && inside.starts_with(u"quad ")) {
        tag.kind = TagKind::Picture;
        tag.value = ToUtf8(inside);
        tag.isValid = true;
        return true;
    }
    return false;
}

std::vector<Tag> FindTags(std::u16string_view text) {
    std::vector<Tag> tags;
    std::vector<size_t> open;
    for (size_t at = text.find(u'<'); at != std::u16string_view::npos; at = text.find(u'<', at)) {
        Tag tag;
        if (!ReadTag(text, int(at), tag)) {
            ++at;
            continue;
        }
        at = size_t(tag.end);
        if (tag.isClosing) {
            size_t partner = open.size();
            while (partner > 0 && tags[open[partner - 1]].kind != tag.kind) --partner;
            if (partner == 0) continue;
            tags[open[partner - 1]].isValid = tag.isValid = true;
            open.resize(partner - 1);  // those opened since then have lost their partners
        } else if (!tag.isValid) {
            open.push_back(tags.size());
        }
        tags.push_back(std::move(tag));
    }
    std::erase_if(tags, [](const Tag& tag) { return !tag.isValid; });
    return tags;
}
}  // namespace

void MarkedUpText::Read(std::u16string_view text, const CharacterStyle& base, bool hasTags) {
    styles.assign(1, base);
    runs.clear();
    int at = 0, length = int(text.size());
    std::vector<int> above;  ///< styles to return to
    int style = 0;
    auto addText = [&](int end) {
        if (end > at) runs.push_back({.start = at, .length = end - at, .style = style});
        at = end;
    };
    if (hasTags && text.find(u'<') != std::u16string_view::npos) {
        for (const Tag& tag : FindTags(text)) {
            addText(tag.start);
            MarkedUpText::Run run{.start = at, .length = tag.end - at, .style = style, .isTag = true};
            if (tag.kind == TagKind::Picture) {
                float size = Attribute(tag.value, "size", float(styles[style].fontSize));
                run.picture = {size * Attribute(tag.value, "width", 1), size};
            } else if (tag.isClosing) {
                style = above.back();
                above.pop_back();
            } else {
                above.push_back(style);
                CharacterStyle next = styles[style];
                if (tag.kind == TagKind::Bold) next.isBold = true;
                if (tag.kind == TagKind::Italic) next.isItalic = true;
                if (tag.kind == TagKind::Size) next.fontSize = int(std::min<int64_t>(*ParseInt(tag.value), 500));
                if (tag.kind == TagKind::Color) {
                    ReadColor(tag.value, next.color);
                    next.color.a *= base.color.a;  // so that a text fades as a whole
                }
                style = int(styles.size());
                styles.push_back(next);
            }
            runs.push_back(run);
            at = tag.end;
        }
    }
    addText(length);
}

}  // namespace engine
