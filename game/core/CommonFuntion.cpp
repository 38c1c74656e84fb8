#include "game/core/CommonFuntion.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"

void CommonFuntion::Describe(ClassDescription<CommonFuntion>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &CommonFuntion::instance);
    about.StaticOperation("GetQualityFrameIconName", &CommonFuntion::GetQualityFrameIconName);
    about.StaticOperation("StringSplitGetIntList", &CommonFuntion::StringSplitGetIntList);
    about.StaticOperation("StringSplitGetFloatList", &CommonFuntion::StringSplitGetFloatList);
}

std::string CommonFuntion::GetQualityFrameIconName(int qualityID) {
    static constexpr const char* names[] = {"quality_s", "quality_a", "quality_b",
                                            "quality_c", "quality_d", "quality_e"};
    return qualityID >= 1 && qualityID < int(QualityIcon::eMax) ? names[qualityID - 1] : "";
}

std::vector<int> CommonFuntion::StringSplitGetIntList(const std::optional<std::string>& str, char c) {
    if (!str) return {0};
    std::vector<int> numbers;
    for (const std::string& part : Split(*str, c))
        if (auto number = ParseInt(part); number && *number == int(*number)) numbers.push_back(int(*number));
    return numbers;
}

std::optional<std::vector<float>> CommonFuntion::StringSplitGetFloatList(const std::optional<std::string>& str,
                                                                         char c) {
    if (!str) return std::nullopt;
    std::vector<float> numbers;
    for (const std::string& part : Split(*str, c))
        if (auto number = ParseNumber(part)) numbers.push_back(float(*number));
    return numbers;
}
