// Starts the engine, runs its frames and stops it. One engine at a time per process; it may start again.
#pragma once

#include <string>
#include <vector>

namespace engine {

struct EngineSettings {
    std::string title = "Game";
    std::string contentFolder;  ///< bundles and built-in resources, read only; empty: the one beside the program
    /// Preferences, records, downloads. Empty: the user's data folder, in a constant-step run a fresh one for that run.
    std::string dataFolder;
    /// A name: this player's data lies apart from everybody else's, and a constant-step run keeps it too.
    std::string player;
    std::string logFile;  ///< its name in the data folder; empty: the log goes to the terminal
    int width = 1334, height = 750;
    bool isHeadless = false;      ///< no window on a screen; draws only asked-for pictures
    bool isConstantStep = false;  ///< every frame 1/60 s, as fast as the machine can, draws only asked-for pictures
    /// Constant-step run: s of the frame with this number, where uneven frames are wanted. None: 1/60 each.
    float (*frameLength)(int frame) = nullptr;
    bool hasGraphics = true;  ///< off: the recording back end draws, no OpenGL is touched
    uint64_t seed = 0;        ///< 0: from the clock
};

class Engine {
public:
    static void Start(const EngineSettings& settings);
    static const EngineSettings& Settings();
    /// One frame, in the order that components can rely on; false once the program should end.
    static bool RunFrame();
    /// Frames that come earlier wait; 0 for no limit. A constant-step run takes no notice.
    static void SetTargetFrameRate(int framesPerSecond);
    static void Quit(int exitCode = 0);  ///< ends after this frame, quit callbacks included
    static void NoteFailure();           ///< something that was asked for is missing: the exit code won't be 0
    static int ExitCode();
    static bool IsQuitting();
    static void Stop();

    /// Writes what the next frame shows.
    static void TakePicture(std::string file);
};

}  // namespace engine
