/*
 * Gives scripts the numbers and times for records of what players do, and sends such records
 * through NetMsgService under one log key.
 */
#include "game/net/GameLog.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/core/DateTime.h"
#include "game/core/GameConfig.h"
#include "game/net/NetMsgService.h"

void GameLog::Describe(ClassDescription<GameLog>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &GameLog::Instance);
    about.StaticOperation("CreateInstance", &GameLog::CreateInstance);
    about.StaticOperation("SerialNumber", &GameLog::SerialNumber);
    about.StaticProperty("Time", &GameLog::Time);
    about.Operation("SendLogToServer", &GameLog::SendLogToServer);
}

namespace {
constexpr int clientLogKey = 200;
}

std::string GameLog::Time() { return DateTime::Now().Format("yyyy-MM-dd hh:mm:ss"); }

void GameLog::SendLogToServer(int _serialNumber, EnumUserLog _enumType, const std::string& _behaviortime) {
    // With the setting off the record is dropped, not kept for later.
    if (!GameConfig::Instance()->enableUseSendLogToServer) return;
    // ClickCar with serial number 3 goes out as "3,6," followed by the time text.
    NetMsgService::SendLogToServer(clientLogKey, Format("{0},{1},{2}", _serialNumber, int(_enumType), _behaviortime));
}
