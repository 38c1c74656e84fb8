#include "game/core/ResourcesUtil.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <sstream>
#include <vector>

#include "engine/render/Texture.h"

using namespace engine;

std::shared_ptr<Texture> ResourcesUtil::LoadTexture(const std::string& strPath) {
    return Assets::LoadBuiltIn<Texture>(strPath);
}
std::shared_ptr<Template> ResourcesUtil::LoadPrefab(const std::string& strPath) {
    return Assets::LoadBuiltIn<Template>(strPath);
}
std::shared_ptr<TextAsset> ResourcesUtil::LoadTextAsset(const std::string& strPath) {
    return Assets::LoadBuiltIn<TextAsset>(strPath);
}
std::shared_ptr<AssetLoad> ResourcesUtil::LoadSceneAsync(const std::string& strPath) {
    return Assets::LoadBuiltInLater(strPath, ClassInfo::Of<Asset>(), {});
}

std::shared_ptr<Template> ResourcesUtil::LoadPrefabBundle(const std::string& assetBundleName,
                                                          const std::string& assetName) {
    return assetBundleName.empty() || assetName.empty() ? nullptr : Assets::Load<Template>(assetBundleName, assetName);
}

bool ResourcesUtil::processCommand(const std::string& command, const std::string& workDir,
                                   const std::string& argument) {
    std::vector<std::string> words{command};
    std::istringstream split(argument);
    for (std::string word; split >> word;) words.push_back(word);
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addchdir_np(&actions, workDir.empty() ? "." : workDir.c_str());
    pid_t child = 0;
    int problem = posix_spawnp(&child, command.c_str(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    int status = 0;
    if (problem == 0) waitpid(child, &status, 0);
    bool hasEndedWell = problem == 0 && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    if (!hasEndedWell) Log::Error("The program " + command + " failed.");
    return hasEndedWell;
}
