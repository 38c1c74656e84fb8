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
    {
        "ring",
        sceneName = "Race_Ring01",
        tips = {
            "漂移会积攒氮气，留到直道上再释放。",
            "先靠外侧入弯，再贴着内侧出弯，速度最快。",
            "跟着前车的路线走，能看清下一个弯道。",
            "撞上护栏会丢掉很多速度，宁可早一点减速。",
        },
    },
    {
        "cape",
        sceneName = "Race_Cape02",
        tips = {
            "起跳前把车头摆正，落地才不会丢速度。",
            "氮气烧着的时候再按一次，会喷得更猛。",
            "压过发光的加速带，还能补一点氮气。",
            "岔路口别犹豫，两条路都能到终点。",
        },
    },
}
