// Starts a race right after the start of the program, without servers, and can report its result on the console.
#pragma once

#include <string>

#include "game/core/Game.h"

class DirectRace final : public Component {
public:
    struct Wish {
        std::string track;  ///< its scene; empty: the first one of the table
        bool isDrivenByItself = false;
        int laps = 0;                  ///< 0: as the track says
        int car = 0;                   ///< 0: the first one of the garage
        std::string recordFile;        ///< the drive is kept here, and nobody else is on the track
        bool printsResult = false;     ///< one line per car, at the end of the race or of the program
        bool endsAfterResult = false;  ///< the program ends with the race
    };

    static void Describe(ClassDescription<DirectRace>&) {}
    /// Once the game's mode is at work: the race follows as soon as tables and scripts are there.
    static void Begin(const Wish& wish);

    void OnFrame() override;
    void OnDestroyed() override;
    void OnQuit() override;  ///< a run that was cut short reports how far everybody came

private:
    void StartRace();
    void OnCarLoaded(Ref<SceneObject> car);
    void PrintResult() const;
    void NoticeGarage();  ///< a race that could not start has ended there

    Wish wish;
    bool isUnderWay = false;  ///< from the change to the track until the race goes on by itself
};
