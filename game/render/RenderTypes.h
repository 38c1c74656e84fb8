// The enumerations of cameras, weather and graphics quality.
#pragma once

/// What the player's picture quality switches. Bits, except the last, which shares the first one's.
enum class GameInterfaceEffect : int {
    eMotionBlur = 1,
    eRearviewMirror = 2,
    eLowNone = 4,  ///< scenery that only fast devices show
    eWeather = 8,
    eSecondNitrogen = 16,
    eColorGrading = 32,
    eDepthOfFieldDeprecated = 64,
    eSoftParticles = 128,
    eSkidMark = 256,
    eGaragePostFX = 257,
};

/// Picture quality: the mask of the effects that it switches on.
enum class HighMiddleLowPlace : int { eLowPlace = 0, eMiddlePlace = 1, eHighPlace = 511, ePlaceTypeNum = 3 };

/// What a row of the camera effect table does.
enum class CAMERA_TYPE : int {
    CAMERA_UNKOWN = 0,
    CAMERA_SOFT_GLOW = 1,
    CAMERA_DYNAMIC_MOTION = 2,  ///< radial blur
    CAMERA_DEFLECT = 3,
    CAMERA_DISTANCE = 4,
    CAMERA_FOV = 5,
    CAMERA_RUNNING_SHAKE = 6,
    CAMERA_NITROGEN_SHAKE = 7,
    CAMERA_END = 8,  ///< asks for the end of a running effect
    CAMERA_NUM = 9,
};

enum class WeatherType : int { Unknown = -1, Sun = 0, Rain = 1, Snow = 2, Fog = 3, Thunder = 4, MAX_Weather = 5 };
enum class WeatherLevel : int { Light = 0, Heavy = 1, MaxLevel = 2 };
