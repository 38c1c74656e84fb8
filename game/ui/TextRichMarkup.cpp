/*
 * Finds link and picture tags in a text and reports their contents and positions. FindElement
 * serves both the links and the colour inside a link's body. Pictures are cut out up to the next
 * ">" and read by taking one attribute after another off the front. Malformed tags are left out of
 * the result without an error. Each end is exclusive, one past the tag's last character.
 */
#include "game/ui/TextRichMarkup.h"

#include <optional>

#include "engine/base/Text.h"

using namespace engine;

namespace {

constexpr auto none = std::u16string_view::npos;

/// OPENING value ">" body CLOSING, as <a href=value>body</a>. The value has no blanks.
struct Element {
    size_t start = 0, end = 0;
    std::string value;
    std::u16string_view body;
};

// In "<a href=shop>Buy</a>" the value runs from 8 to 12, the body from 13 to 16, and end is 20. An
// empty value, or one with a blank as in "<a href=my shop>", is passed over and the search goes
// on. The body is a view into `text`, which must outlive it.
std::optional<Element> FindElement(std::u16string_view text, size_t from, std::u16string_view opening, std::u16string_view closing) {
    for (size_t start = text.find(opening, from); start != none; start = text.find(opening, start + 1)) {
        size_t value = start + opening.size(), valueEnd = text.find_first_of(u"> \t\r\n", value);
        if (valueEnd == none || valueEnd == value || text[valueEnd] != u'>') continue;
        size_t end = text.find(closing, valueEnd + 1);
        // No closing tag follows here, so none can follow a later opening either.
        if (end == none) return {};
        return Element{start, end + closing.size(), ToUtf8(text.substr(value, valueEnd - value)),
                       text.substr(valueEnd + 1, end - valueEnd - 1)};
    }
    return {};
}

std::optional<Element> FindColor(std::u16string_view text, size_t from) { return FindElement(text, from, u"<color=#", u"</color>"); }

/// What stands between `name` and the next attribute, and takes it away from `text`.
std::optional<std::string> TakeAttribute(std::string_view& text, std::string_view name, std::string_view next) {
    if (!text.starts_with(name)) return {};
    // Starting one character into the value means that an empty value is not accepted.
    size_t end = text.find(next, name.size() + 1);
    if (end == std::string_view::npos) return {};
    std::string value(text.substr(name.size(), end - name.size()));
    text.remove_prefix(end);
    return value;
}

bool ReadPicture(std::string_view tag, TextRichMarkup::Picture& picture) {
    // Each call leaves the next attribute at the front, so the calls must keep the order of the
    // tag. One that fails takes nothing away, and those after it fail too.
    auto name = TakeAttribute(tag, "<quad name=", " size=");
    auto size = TakeAttribute(tag, " size=", " width=");
    // Has to be present, but its value is not used.
    auto width = TakeAttribute(tag, " width=", " offsetX=");
    auto offsetX = TakeAttribute(tag, " offsetX=", " offsetY=");
    auto offsetY = TakeAttribute(tag, " offsetY=", " assetbundle=");
    auto bundle = TakeAttribute(tag, " assetbundle=", " />");
    if (!name || !size || !width || !offsetX || !offsetY || !bundle) return false;
    auto units = ParseNumber(*size);
    auto x = ParseInt(*offsetX), y = ParseInt(*offsetY);
    if (!units || !x || !y) return false;
    picture.name = *name;
    picture.bundle = *bundle;
    picture.size = float(*units);
    picture.offsetX = int(*x), picture.offsetY = int(*y);
    return true;
}

}  // namespace

std::vector<TextRichMarkup::Link> TextRichMarkup::FindLinks(std::u16string_view text) {
    std::vector<Link> links;
    for (auto found = FindElement(text, 0, u"<a href=", u"</a>"); found; found = FindElement(text, found->end, u"<a href=", u"</a>")) {
        Link link{found->start, found->end, found->value, {}, std::u16string(found->body)};
        auto color = FindColor(found->body, 0);
        // Only a single coloured part counts. With two of them the whole body stays as the text,
        // colour tags included.
        if (color && !FindColor(found->body, color->end)) {
            link.color = color->value;
            link.text = color->body;
        }
        links.push_back(std::move(link));
    }
    return links;
}

std::vector<TextRichMarkup::Picture> TextRichMarkup::FindPictures(std::u16string_view text) {
    std::vector<Picture> pictures;
    for (size_t start = text.find(u"<quad name="); start != none; start = text.find(u"<quad name=", start + 1)) {
        size_t end = text.find(u'>', start);
        if (end == none) break;
        Picture picture{.start = int(start), .end = int(end) + 1};
        if (ReadPicture(ToUtf8(text.substr(start, end + 1 - start)), picture)) pictures.push_back(std::move(picture));
    }
    return pictures;
}
