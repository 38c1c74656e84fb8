#include "game/render/FrameManager.h"

#include <cmath>

#include "engine/classes/Describe.h"
#include "engine/platform/Preferences.h"
#include "game/core/GameConfig.h"
#include "game/render/EffectSettingModule.h"

void FrameManager::Describe(ClassDescription<FrameManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &FrameManager::instance);
    about.Operation("AutomationCheck", &FrameManager::AutomationCheck);
}

static size_t RecordsKept() {
    return size_t(std::max(0, GameConfig::Instance() ? GameConfig::Instance()->calculateRace : 5));
}

void FrameManager::Init() {
    isFinishInit = true;
    m_PictureData = {{HighMiddleLowPlace::eLowPlace, "eLowPlace", {27, 29}, {}},
                     {HighMiddleLowPlace::eMiddlePlace, "eMiddlePlace", {27, 28}, {}},
                     {HighMiddleLowPlace::eHighPlace, "eHighPlace", {24, 28}, {}}};
    for (auto& data : m_PictureData) data.Read(RecordsKept());
}

FrameManager::PictureFrameData* FrameManager::CurrentData() {
    for (auto& data : m_PictureData)
        if (data.m_placeEnum == EffectSettingModule::CurrentPictureConfiguration()) return &data;
    return nullptr;
}

void FrameManager::PrepareForRecord() {
    if (PictureFrameData* data = CurrentData()) data->Open(RecordsKept());
}

void FrameManager::RecordData(float frameNum) {
    // Frames never come quite evenly: who holds the target rate measures a hair more.
    if (!isFinishInit || !(frameNum > 0) || std::floor(frameNum) > float(GameConfig::Instance()->targetFrameRate))
        return;
    PictureFrameData* data = CurrentData();
    if (!data || data->m_frameDic.empty()) return;
    data->m_frameDic.back() = frameNum;
    data->Store(data->m_frameDic.size() - 1);
}

void FrameManager::AutomationCheck() {
    int advised = 0;
    for (auto& data : m_PictureData) {
        int value = data.GetBestPictureValue();
        if (value != 0 && (advised == 0 || value < advised)) advised = value;
    }
    EffectSettingModule::instance()->SetPictureConfiguration(advised == 0 ? 1 : advised);
}

// --- the races of one quality ---------------------------------------------------------------------------------------

void FrameManager::PictureFrameData::Read(size_t recordNum) {
    for (size_t number = 1; number <= recordNum; ++number) {
        std::string key = m_defaultStr + std::to_string(number);
        if (!Preferences::HasKey(key)) return;
        m_frameDic.push_back(Preferences::GetFloat(key));
    }
}

void FrameManager::PictureFrameData::Open(size_t recordNum) {
    if (recordNum == 0) return;
    if (m_frameDic.size() >= recordNum) m_frameDic.erase(m_frameDic.begin());
    m_frameDic.push_back(0);
    for (size_t record = 0; record < m_frameDic.size(); ++record) Store(record);
}

void FrameManager::PictureFrameData::Store(size_t record) const {
    Preferences::SetFloat(m_defaultStr + std::to_string(record + 1), m_frameDic[record]);
}

float FrameManager::PictureFrameData::GetAverageFrame() const {
    float sum = 0;
    int count = 0;
    for (size_t record = 0; record < m_frameDic.size(); ++record) {
        Log::Info("第" + std::to_string(record + 1) + "次的帧率:" + std::to_string(m_frameDic[record]));
        if (m_frameDic[record] == 0) continue;  // left before the cars were released
        sum += m_frameDic[record];
        ++count;
    }
    return count == 0 ? -1 : sum / float(count);
}

int FrameManager::PictureFrameData::GetBestPictureValue() const {
    float average = GetAverageFrame();
    if (average <= m_frameLevelList[0]) return 0;
    return average <= m_frameLevelList[1] ? 1 : 2;
}
