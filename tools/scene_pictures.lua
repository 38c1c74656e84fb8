-- Draws a track as the maps of the chapters and the loading view of stages show it, as PNG into the present folder:
--
--     build/release/game/client --headless --fast --race Race_Cape02 --size 2048x864 --run tools/scene_pictures.lua
--
-- They are kept as JPEG; that of chapter 2 was made grey and rainy, that of the loading view (1334x750) darker. `level.png` is the
-- race as a driver sees it: with --auto --size 640x360 it becomes ui/images/level/map_ID.jpg.
local views = {
    Race_Ring01 = { chapter2 = { Vector3(-400, 300, -330), Vector3(36, 45, 0) } },
    Race_Cape02 = { chapter3 = { Vector3(340, 280, 340), Vector3(33, 222, 0) }, map = { Vector3(120, 70, 260), Vector3(14, 150, 0) } },
}
WaitFor("SingleRace", 100)
Wait(6)  -- the loading view has gone
local camera = SceneObject.Find("TraceCamera")
camera:GetComponent(SmoothFollowCamera).enabled = false
UIManager.instance.canvas:SetActive(false)
Shot("level.png")
for name, view in pairs(views[LoadingSceneMode.curLoadScene] or {}) do
    camera.transform.position, camera.transform.eulerAngles = view[1], view[2]
    coroutine.yield()
    coroutine.yield()
    Shot(name .. ".png")
end
