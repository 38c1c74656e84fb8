/*
 * Converts between XML text and a tree of XmlNode, with pugixml for the syntax and iconv for the
 * encoding. Reading first recodes text that declares a GB encoding to UTF-8, then parses it and
 * copies the elements. Writing takes the opposite way: the document is printed as UTF-8 and
 * recoded at the end.
 */
#include "engine/assets/Xml.h"

#include <iconv.h>

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {

namespace {
/// What has no form in the wanted encoding becomes "?".
std::string Recode(std::string_view text, const std::string& to, const std::string& from) {
    iconv_t converter = iconv_open(to.c_str(), from.c_str());
    if (converter == iconv_t(-1)) throw Error("there is no encoding " + to + " or " + from);
    std::string result;
    char* in = const_cast<char*>(text.data());
    size_t left = text.size();
    while (left > 0) {
        char piece[4096];
        char* out = piece;
        size_t room = sizeof piece;
        // E2BIG only says that the piece is full; the next round goes on with an empty one. Any
        // other error means that the input at `in` can't be converted.
        bool isStuck = iconv(converter, &in, &left, &out, &room) == size_t(-1) && errno != E2BIG;
        result.append(piece, size_t(out - piece));
        if (!isStuck) continue;
        result += '?';
        // Skips one byte, and in UTF-8 also the continuation bytes after it, so a character of
        // three bytes becomes one "?" and not three.
        do ++in, --left;
        while (left > 0 && from == "UTF-8" && (uint8_t(*in) & 0xC0) == 0x80);
    }
    iconv_close(converter);
    return result;
}

/// The encoding that the first line declares; empty for UTF-8 and what marks itself.
std::string DeclaredEncoding(std::string_view text) {
    // Without "?>" the search ends after 200 characters, so a long document isn't scanned.
    std::string_view first = text.substr(0, std::min(text.find("?>"), size_t(200)));
    size_t at = first.find("encoding=");
    if (at == std::string_view::npos || at + 10 >= first.size()) return {};
    std::string_view name = first.substr(at + 10);
    // `at` + 9 is the opening quote, single or double, and the name ends at the next one of the
    // same kind.
    std::string encoding = ToLower(name.substr(0, name.find(first[at + 9])));
    // GB18030 contains GB2312 and GBK, so one converter reads them all. Other names give nothing
    // and leave the choice to pugixml.
    return encoding.starts_with("gb") ? "GB18030" : "";
}

// The depth is limited because each level of elements costs a level of recursion.
XmlNode Read(const pugi::xml_node& from, int depth = 0) {
    constexpr int deepest = 100;
    if (depth > deepest) throw Error("more than " + ToText(deepest) + " elements stand inside each other");
    XmlNode node;
    node.name = from.name();
    node.text = Trim(from.text().get());
    for (auto attribute : from.attributes()) node.attributes.emplace_back(attribute.name(), attribute.value());
    for (auto child : from.children())
        if (child.type() == pugi::node_element) node.children.push_back(Read(child, depth + 1));
    return node;
}

// The text is written before the child elements, wherever it stood between them when read.
void Write(const XmlNode& node, pugi::xml_node to) {
    for (auto& [name, value] : node.attributes) to.append_attribute(name.c_str()) = value.c_str();
    if (!node.text.empty()) to.append_child(pugi::node_pcdata).set_value(node.text.c_str());
    for (const XmlNode& child : node.children) Write(child, to.append_child(child.name.c_str()));
}
}  // namespace

// An attribute that is present but empty gives an empty string, not nullopt.
std::optional<std::string> XmlNode::Attribute(std::string_view attribute) const {
    for (auto& [key, value] : attributes)
        if (key == attribute) return value;
    return std::nullopt;
}

// The pointer leads into `children` and is lost when that vector changes or goes.
const XmlNode* XmlNode::Child(std::string_view child) const {
    auto found =
        std::find_if(children.begin(), children.end(), [&](const XmlNode& node) { return node.name == child; });
    return found == children.end() ? nullptr : &*found;
}

XmlNode ReadXml(std::string_view text) {
    // Stands outside the if because `text` views it during parsing and for the line count.
    std::string recoded;
    if (std::string encoding = DeclaredEncoding(text); !encoding.empty())
        text = recoded = Recode(text, "UTF-8", encoding);
    pugi::xml_document document;
    // Recoded text still declares its old encoding, so pugixml is told that it is UTF-8.
    auto result = document.load_buffer(text.data(), text.size(), pugi::parse_default,
                                       recoded.empty() ? pugi::encoding_auto : pugi::encoding_utf8);
    if (!result) {
        size_t at = std::min(size_t(std::max<ptrdiff_t>(0, result.offset)), text.size());
        throw Error("line " + ToText(int(std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n')) + 1) + ": " +
                    result.description());
    }
    if (!document.document_element()) throw Error("line 1: there is no element");
    return Read(document.document_element());
}

std::string WriteXml(const XmlNode& root, const std::string& encoding) {
    pugi::xml_document document;
    auto declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = encoding.c_str();
    Write(root, document.append_child(root.name.c_str()));
    std::ostringstream text;
    document.save(text, "  ", pugi::format_default, pugi::encoding_utf8);
    return encoding == "UTF-8" ? text.str() : Recode(text.str(), encoding, "UTF-8");
}

}  // namespace engine
