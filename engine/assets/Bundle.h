// One archive of assets.
#pragma once

#include <memory>
#include <string>
#include <vector>

struct zip;

namespace engine {

class Bundle {
public:
    /// Null, with a log line, when the file is missing or damaged.
    static std::unique_ptr<Bundle> Open(const std::string& file);
    ~Bundle();

    const std::vector<std::string>& Names() const { return names; }
    bool Read(size_t position, std::string& bytes) const;

    /// Writes an archive beside the old one and then takes its place.
    static void Write(const std::string& file,
                      const std::vector<std::pair<std::string, std::string>>& entries);  ///< throws

private:
    zip* archive = nullptr;
    std::string file;
    std::vector<std::string> names;
};

}  // namespace engine
