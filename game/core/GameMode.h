#pragma once

/// What the client is doing as a whole: logging in, changing scenes, in the garage, racing. One mode is current.
class GameMode {
public:
    virtual ~GameMode() = default;
    virtual void Enter() = 0;
    virtual void Update() = 0;  ///< once per frame while it is current
    virtual void Exist() = 0;   ///< it stops being current
};
