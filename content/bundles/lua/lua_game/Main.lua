-- First script of the client. The game runs it once, after a hot update, and then calls Main().

-- Modules of views, named like their view. Each gives its table, which becomes a global: the game calls
-- "GaragePanel.OnEnable" and the like by name.
local views = {
    "AccessChannels",
    "BankPanel",
    "ChapterPanel",
    "CoatingPartPanel",
    "ColourPartPanel",
    "CreatePlayerPanel",
    "DealerPanel",
    "GainCarPanel",
    "GameResult",
    "GaragePanel",
    "InformationMainPanel",
    "MainHallPanel",
    "MainTopPanel",
    "MatchPanel",
    "NoobGuideView",
    "PierPanel",
    "PushWindowPanel",
    "RaceRoomPanel",
    "RaceSelectionPanel",
    "RecordFilePanel",
    "RefitPanel",
    "RolePanel",
    "RoomPlayerPanel",
    "SelectCarPanel",
    "SelectMapPanel",
    "SettingPanel",
    "SignRewardPanel",
    "StageResultPanel",
    "StandAloneChapterPanel",
    "StoragePanel",
    "ViewCarPanel",
}

-- Modules that the game calls by name without asking for them first. They set their globals themselves.
local always = {
    "AutoTest",
    "Campaign",
    "CarFigures",
    "CarLook",
    "CarTitle",
    "GhostTrain",
    "Menu",
    "Shop",
}

function Main()
    for _, name in ipairs(always) do
        require("game/" .. name)
    end
    for _, name in ipairs(views) do
        _G[name] = require("game/" .. name)
    end
end
