-- Tips below the loading picture, by the scene that is being loaded. The first text of an entry says what it is for.
LoadingInfoList = {
    IntervalTime = "5", -- seconds per tip
    {
        "garage",
        sceneName = "Scene_Garage02",
        tips = {
            "在车库里拖动画面，可以从各个角度欣赏你的赛车。",
            "改装零件能提升极速、加速和操控，先看看哪一项最需要。",
            "每天登录都能领取奖励，别忘了查看。",
        },
    },
}
