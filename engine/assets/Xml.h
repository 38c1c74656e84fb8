// XML documents as a plain tree.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct XmlNode {
    std::string name;
    std::string text;  ///< all text directly inside, blanks around it removed
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<XmlNode> children;  ///< elements only, in order

    std::optional<std::string> Attribute(std::string_view attribute) const;
    const XmlNode* Child(std::string_view child) const;  ///< the first of that name; null when missing
};

/// The root element. Throws when the text is no XML. Entities from outside are never fetched.
XmlNode ReadXml(std::string_view text);
/// `encoding` is what the document declares and is written in, "UTF-8" or "GBK".
std::string WriteXml(const XmlNode& root, const std::string& encoding = "UTF-8");

}  // namespace engine
