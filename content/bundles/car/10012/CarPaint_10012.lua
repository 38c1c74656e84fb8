-- What this car can wear. Lists begin at 0; each colour has a second one for where the surface turns away.
return {
  id = 10012,
  materials = {
    [0] = { name = "亮光漆", colors = {
      [0] = { name = "极光紫", image = "aurora", R = 79, G = 36, B = 216, FR = 51, FG = 211, FB = 255 },
      { name = "曜石黑", image = "black", R = 18, G = 19, B = 23, FR = 60, FG = 64, FB = 76 },
      { name = "冰川蓝", image = "ice", R = 96, G = 190, B = 226, FR = 214, FG = 248, FB = 255 },
      { name = "珍珠白", image = "white", R = 232, G = 234, B = 238, FR = 255, FG = 255, FB = 255 },
      { name = "烈焰红", image = "red", R = 205, G = 28, B = 24, FR = 255, FG = 92, FB = 60 },
    } },
    { name = "金属漆", colors = {
      [0] = { name = "流银", image = "silver", R = 150, G = 156, B = 168, FR = 220, FG = 226, FB = 236 },
      { name = "暮光紫", image = "purple", R = 74, G = 36, B = 140, FR = 200, FG = 90, FB = 220 },
      { name = "香槟金", image = "gold", R = 182, G = 146, B = 84, FR = 250, FG = 220, FB = 150 },
    } },
    { name = "哑光漆", colors = {
      [0] = { name = "石墨灰", image = "graphite", R = 70, G = 73, B = 80, FR = 96, FG = 100, FB = 108 },
      { name = "沙色", image = "sand", R = 176, G = 158, B = 122, FR = 200, FG = 184, FB = 150 },
      { name = "橄榄", image = "olive", R = 82, G = 88, B = 58, FR = 110, FG = 116, FB = 84 },
    } },
    { name = "电镀漆", colors = {
      [0] = { name = "镜面银", image = "chrome", R = 214, G = 218, B = 226, FR = 255, FG = 255, FB = 255 },
      { name = "镜面蓝", image = "chromeblue", R = 60, G = 110, B = 200, FR = 140, FG = 190, FB = 255 },
      { name = "镜面金", image = "chromegold", R = 212, G = 168, B = 70, FR = 255, FG = 226, FB = 140 },
    } },
  },
  ainttexture = {
    [0] = { name = "无" },
    { name = "极光", R = 40, G = 230, B = 190, FR = 140, FG = 255, FB = 236 },
    { name = "棱镜", R = 232, G = 234, B = 238, FR = 255, FG = 255, FB = 255 },
  },
  glass = {
    [0] = { name = "透明", R = 18, G = 23, B = 28 },
    { name = "茶色", R = 46, G = 30, B = 16 },
    { name = "深蓝", R = 8, G = 18, B = 48 },
  },
  covers = { [0] = 0, 0 }, spoilers = { [0] = 0, 0 }, wheels = { [0] = 0, 0 },
}
