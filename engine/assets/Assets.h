// Everything that was authored. A bundle is one archive file whose relative path is its name; assets in it are found by
// name, with or without extension, and by type. Names that are absolute, leave their folder or hold odd characters do
// not exist.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Delegate.h"
#include "engine/base/Ref.h"
#include "engine/classes/ClassInfo.h"
#include "engine/scene/Routine.h"

namespace engine {

class SceneObject;
class Transform;

/// Shared and never changed by those who use it; stays valid when its bundle is unloaded.
class Asset {
public:
    virtual ~Asset() = default;
    std::string name;  ///< without extension
    int InstanceId() const { return instanceId; }

private:
    static int NextId();
    int instanceId = NextId();
};

/// Any text or plain bytes: tables, scripts, records, sound banks.
class TextAsset final : public Asset {
public:
    std::string bytes;
};

/// A tree of objects that is copied into scenes. The original takes part in nothing.
class Template final : public Asset {
public:
    ~Template() override;
    SceneObject& Root() const;
    Ref<SceneObject> Instantiate(Transform* parent = nullptr) const;
    Ref<SceneObject> Instantiate(Vector3 position, Quaternion rotation) const;

    Ref<SceneObject> root;
};

/// A load under way; routines can wait for it.
class AssetLoad final : public WaitObject {
public:
    bool KeepWaiting() override { return !isDone; }
    bool IsDone() const { return isDone; }
    std::shared_ptr<Asset> Result() const { return result; }  ///< null while loading and when it failed

private:
    friend class Assets;
    std::shared_ptr<Asset> result;
    bool isDone = false;
};

class Assets {
public:
    /// Null when bundle, asset or type do not fit, with a log line.
    template <class T>
    static std::shared_ptr<T> Load(const std::string& bundle, const std::string& asset) {
        return std::static_pointer_cast<T>(Load(bundle, asset, ClassInfo::Of<T>()));
    }
    static std::shared_ptr<Asset> Load(const std::string& bundle, const std::string& asset, const ClassInfo& type);

    /// Calls back exactly once, on a later frame, in the order of the requests. When the load cannot start the callback
    /// gets null inside this call and the answer is null. Loads belong to the engine: nothing that stops loses them.
    template <class T>
    static std::shared_ptr<AssetLoad> LoadLater(const std::string& bundle, const std::string& asset,
                                                std::function<void(std::shared_ptr<T>)> done = {}) {
        return LoadLater(bundle, asset, ClassInfo::Of<T>(), [done = std::move(done)](std::shared_ptr<Asset> loaded) {
            if (done) done(std::static_pointer_cast<T>(loaded));
        });
    }
    static std::shared_ptr<AssetLoad> LoadLater(const std::string& bundle, const std::string& asset,
                                                const ClassInfo& type,
                                                std::function<void(std::shared_ptr<Asset>)> done);

    /// Built-in resources, by path: always there, outside the bundles.
    template <class T>
    static std::shared_ptr<T> LoadBuiltIn(const std::string& path) {
        return std::static_pointer_cast<T>(LoadBuiltIn(path, ClassInfo::Of<T>()));
    }
    static std::shared_ptr<Asset> LoadBuiltIn(const std::string& path, const ClassInfo& type);
    static std::shared_ptr<AssetLoad> LoadBuiltInLater(const std::string& path, const ClassInfo& type,
                                                       std::function<void(std::shared_ptr<Asset>)> done);

    static bool Exists(const std::string& bundle, const std::string& asset, const ClassInfo& type);
    static bool HasBundle(const std::string& bundle);
    static std::vector<std::string> NamesIn(const std::string& bundle);  ///< files with their extension
    static void Unload(const std::string& bundle);                       ///< an unknown one does nothing
    static void UnloadAll();

    /// Asked for the folder of each bundle before it is opened; an empty answer means the built-in folder.
    static std::function<std::string(const std::string& bundle)> folderOf;

    /// Relative, no empty, "." or ".." segment, no backslash or control character.
    static bool IsSafeName(std::string_view name);

    /// How a file of a bundle becomes an asset; each kind of asset adds its own at start-up. `extension` as in ".png".
    using Reader =
        std::function<std::shared_ptr<Asset>(const std::string& bundle, const std::string& name, std::string bytes)>;
    static void AddReader(const std::string& extension, const ClassInfo& type, Reader reader);
    /// For the kinds of assets that are nothing but fields; again after new ones were registered.
    static void AddRecordReaders();
    static const ClassInfo* TypeOf(const std::string& file);  ///< null for plain bytes

    // for the frame loop
    static void AdvanceLoads();
    static void Start(std::string contentFolder);
    static void Stop();
};

}  // namespace engine
