// A walk through the game as a player takes it, written as a script: `play --run tests/walks/garage.lua`. The steps that
// it can take stand in the script module game/Walk; this class is what they are made of.
#pragma once

#include <string>

#include "game/core/Game.h"

class Walk final : public Component {
public:
    static void Describe(ClassDescription<Walk>& about);
    /// As soon as the scripts are up. The player's car may drive itself in races; laps: 0 as the track says.
    static void Begin(const std::string& file, bool isDrivenByItself, int laps);

    void OnFrame() override;

    static double Now();                           ///< s
    static bool IsShown(const std::string& path);  ///< a view, or something in it: "MainHallPanel/Btn_Race"
    /// Why a finger can't press it now; empty when it can. What is covered can't be pressed.
    static std::string Obstacle(const std::string& path);
    static void Touch(const std::string& path, bool isDown);
    static void MoveTouch(float x, float y);                                 ///< by so many pixels
    static void TypeText(const std::string& path, const std::string& text);  ///< into the field that was pressed before
    static std::string TextOf(const std::string& path);
    static void TakePicture(const std::string& file);
    static void Tell(const std::string& text);   ///< a line on the terminal
    static void Quit(const std::string& error);  ///< empty when all went well

private:
    static Ref<SceneObject> FindNode(const std::string& path);
    void Start();

    std::string file;
    bool hasStarted = false;
};
