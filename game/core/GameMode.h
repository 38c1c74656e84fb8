#pragma once

#include <memory>

/// What the client is doing as a whole: logging in, changing scenes, in the garage, racing. One mode is current.
class GameMode {
public:
    virtual ~GameMode() = default;
    virtual void Enter() = 0;
    virtual void Update() = 0;  ///< once per frame while it is current
    virtual void Exist() = 0;   ///< it stops being current

    static const std::shared_ptr<GameMode>& Current() { return current; }
    static void SetCurrent(std::shared_ptr<GameMode> mode) {  ///< the old one's Exist, then the new one's Enter
        if (mode == current) return;
        if (auto old = current) old->Exist();
        current = mode;
        if (mode) mode->Enter();
    }
    static void Forget() { current.reset(); }  ///< at the end of the program

private:
    static inline std::shared_ptr<GameMode> current;
};

/// Opens a mode's steps to scripts, where they do nothing: the game makes each of them at its time, and a script changes
/// the mode through GameManager.CurrentMode.
template <class Mode, class Description>
void DescribeSteps(Description& about) {
    for (const char* step : {"Enter", "Update", "Exist"}) about.Operation(step, [](Mode&) {});
}
