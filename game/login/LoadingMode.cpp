#include "game/login/LoadingMode.h"

#include "engine/base/Text.h"
#include "engine/script/ScriptState.h"
#include "game/core/AssetManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/DirtyTextFilter.h"
#include "game/core/Logger.h"
#include "game/render/EffectSettingModule.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

void LoadingMode::Enter() {
    Logger::Logs("LoadingMode enter!", LogType::Default);
    initFrameWorkCoroutine = GameManager::Instance()->StartRoutine(InitializeFrameWork());
}

namespace {

/// A field that holds a table; null for anything else.
std::shared_ptr<ScriptValue> TableIn(const Value& value) {
    auto* table = value.As<std::shared_ptr<ScriptValue>>();
    return table && !(*table)->IsFunction() ? *table : nullptr;
}

std::vector<std::string> TextsIn(const std::shared_ptr<ScriptValue>& table) {
    std::vector<std::string> texts;
    for (size_t i = 1; table && i <= table->Length(); ++i)
        if (Value item = table->Get(int64_t(i)); auto* text = item.As<std::string>()) texts.push_back(*text);
    return texts;
}

}  // namespace

void LoadingMode::InitLoadingTipsList() {
    LuaManager::Require("game/LoadingConfig");
    loadingTipsList.Clear();
    auto scenes = TableIn(LuaManager::instance()->GetLuaState()->Find("LoadingInfoList"));
    if (!scenes) return;
    Value interval = scenes->Get("IntervalTime");
    if (auto* seconds = interval.As<std::string>())
        tipsChangeIntervalTime = float(ParseInt(*seconds).value_or(int64_t(tipsChangeIntervalTime)));
    for (size_t i = 1; i <= scenes->Length(); ++i) {
        auto entry = TableIn(scenes->Get(int64_t(i)));
        if (!entry || entry->Length() < 1) continue;
        Value scene = entry->Get("sceneName");
        if (auto* name = scene.As<std::string>()) loadingTipsList.Set(*name, TextsIn(TableIn(entry->Get("tips"))));
    }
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
        Guarded("the word list", [] { DirtyTextFilter::Init(); });  // neither is worth a start that never ends
        EffectSettingModule::InitModule();
        Guarded("the loading tips", [this] { InitLoadingTipsList(); });
        m_initedFramework = true;
        Logger::Logs("InitializeFrameWork finish!", LogType::Default);
    }
    evtFrameworkReady();
}
