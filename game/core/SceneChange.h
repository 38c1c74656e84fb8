// The change from one scene to another, as every room may ask for it. The login room does the work and fills this in
// (game/login/LoadingSceneMode.h).
#pragma once

#include <functional>
#include <string>

struct SceneChange {
    static inline std::string curLoadScene;  ///< the one that was asked for last
    static inline bool isRunning = false;    ///< until the garage or the race takes over

    static inline std::function<void(const std::string& scene)> LoadScene;
    static inline std::function<void()> ShowLoadingView;  ///< also while a race is built anew in the scene that stands
    static inline std::function<void()> BackToLogin;
    static inline std::function<void()> LogInAgain;  ///< the server is lost for good
    /// What the race is being set up with; the time since the last text goes to the log.
    static inline std::function<void(const std::string& text)> SetLoadingText;
};
