-- after known_player
-- Who is sent elsewhere while a scene still loads goes there; where there is no such scene, he is back in the hall.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
LoadingMode.tipsChangeIntervalTime = 0
for _, scene in ipairs({ "Race_Nowhere", "Scene_Garage02" }) do
    LoadingSceneMode.LoadScene("Race_Cape02")
    coroutine.yield()
    LoadingSceneMode.LoadScene(scene)
    WaitFor("MainHallPanel", 30)
end
