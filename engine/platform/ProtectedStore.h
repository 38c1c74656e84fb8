// Secrets, such as a remembered password. The values lie encrypted in the data folder, the key in a folder of its own that
// only the owner can read: a copied data folder or backup gives nothing away. It does not protect against programs that
// the same user runs.
#pragma once

#include <optional>
#include <string>

namespace engine {

class ProtectedStore {
public:
    static std::optional<std::string> Get(const std::string& key);  ///< nothing when missing or damaged
    /// False when it cannot be kept; it is then stored nowhere.
    static bool Set(const std::string& key, const std::string& text);
    static bool Remove(const std::string& key);
};

}  // namespace engine
