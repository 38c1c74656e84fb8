/*
 * Takes the server's word on campaign chapters and stages and writes it into the objects that
 * ChapterManager holds. The two handlers look a chapter or stage up by id and pass its properties
 * one by one to the matching Take. They also move ChapterManager's current chapter and stage,
 * which are shared static state.
 */
#include "game/shop/ModulePVE.h"

#include "game/core/Game.h"
#include "game/net/Requests.h"
#include "game/shop/ChapterManager.h"
#include "game/ui/LuaManager.h"
#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"

using namespace ClientMessage;

namespace {

constexpr const char* unknownStage = "客户端表的关卡id与服务器的关卡id不一致";

// Copies one property into its field. Other property ids are ignored, so a message may carry more
// than is kept here.
void Take(ChapterInfo& chapter, const Propdata& entry) {
    int value = entry.propvalue().int_value();
    switch (entry.propid()) {
        case CHAPTER_PROP_ID_UNLOCK: chapter.unlock = value; break;
        case CHAPTER_PROP_ID_FINISH: chapter.finish = value; break;
        case CHAPTER_PROP_ID_PRIZE: chapter.prize = value; break;
        default: break;
    }
}

void Take(StageInfo& stage, const Propdata& entry) {
    int value = entry.propvalue().int_value();
    switch (entry.propid()) {
        case STAGE_PROP_ID_STAR: stage.star = value; break;
        case STAGE_PROP_ID_UNLOCK: stage.unlock = value; break;
        case STAGE_PROP_ID_REFRESH_TIME: stage.refresh_Time = value; break;
        case STAGE_PROP_ID_CHALLENGE_NUM: stage.challenge_num = value; break;
        default: break;
    }
}

}  // namespace

void ModulePVE::RegisterNetmsgFunc(bool bRegist) {
    SetHandlers(bRegist, {{MSG_CHAPTER_SYNC_CHAPTER_INFO_RES, OnUpdateChapterInfo},
                          {MSG_CHAPTER_SYNC_STAGE_INFO_RES, OnUpdateStageInfo}});
}

void ModulePVE::OnUpdateChapterInfo(const NetMsgPtr& msg) {
    auto message = msg->ToProtocalObject<MsgChapter_ChapterInfo_Res>();
    // Set before the lookup, so both change even when the client's table lacks the chapter.
    ChapterManager::CurrentChapter = ChapterManager::NewChapterId = int(message.chapterid());
    auto chapter = ChapterManager::GetChapterInfo(int(message.chapterid()));
    for (auto& entry : message.proplist()) {
        // Tested within the loop: an unknown chapter stops the handler only if the message has
        // properties for it.
        if (!chapter) return Log::Error("客户端表的章节id与服务器的章节id不一致");
        Take(*chapter, entry);
    }
    for (auto& told : message.stagelist()) {
        auto stage = ChapterManager::GetStageInfo(int(told.stageid()));
        // Ends the handler at the first unknown stage; stages taken before it keep their new
        // values.
        if (!stage) return Log::Error(unknownStage);
        for (auto& entry : told.proplist()) {
            Take(*stage, entry);
            // The last unlocked stage in the message wins: unlock values 1, 1, 0 for stages 1, 2,
            // 3 leave CurrentStage at 2. With none unlocked it stays as it was.
            if (entry.propid() == STAGE_PROP_ID_UNLOCK && stage->unlock == 1)
                ChapterManager::CurrentStage = int(told.stageid());
        }
    }
}

void ModulePVE::OnUpdateStageInfo(const NetMsgPtr& msg) {
    auto message = msg->ToProtocalObject<MsgChapter_StageInfo_Res>();
    const MsgChapter_StageInfo& told = message.stageinfo();
    // Unlike in the chapter handler, the stage becomes current whatever its unlock value.
    ChapterManager::CurrentStage = int(told.stageid());
    auto stage = ChapterManager::GetStageInfo(int(told.stageid()));
    for (auto& entry : told.proplist()) {
        if (stage) Take(*stage, entry);
        else Log::Error(unknownStage);
    }
    // Comes last so that scripts find the new values; it is also sent when the stage is unknown.
    LuaManager::instance()->OnReceiveMsg(msg->Type);
}
