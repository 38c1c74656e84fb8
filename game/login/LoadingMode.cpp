#include "game/login/LoadingMode.h"

#include "game/core/AssetManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/DirtyTextFilter.h"
#include "game/core/GameManager.h"
#include "game/core/Logger.h"
#include "game/tables/ExcelData.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

void LoadingMode::Enter() {
    Logger::Logs("LoadingMode enter!", LogType::Default);
    initFrameWorkCoroutine = GameManager::Instance()->StartRoutine(InitializeFrameWork());
}

void LoadingMode::Exist() { initFrameWorkCoroutine.Stop(); }

Routine LoadingMode::InitializeFrameWork() {
    if (!m_initedFramework) {
        UIManager::instance()->Init(&GameManager::Instance()->Owner());
        AssetManager::instance()->Init();
        co_await AudioCommon::Init();
        for (int bank = int(EnumAudioBank::Bank_Weather); bank < int(EnumAudioBank::Bank_Size_Max); ++bank)
            AudioCommon::LoadBankAssetBundle(EnumAudioBank(bank), false);
        co_await UIManager::instance()->InitUiBgmMusic();
        co_await ExcelData::Instance()->LoadData();
        MessageBox::LoadData();
        LuaManager::instance()->Init();
        DirtyTextFilter::Init();
        m_initedFramework = true;
        Logger::Logs("InitializeFrameWork finish!", LogType::Default);
    }
    evtFrameworkReady();
}
