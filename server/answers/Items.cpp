#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

void AddItem(Session& who, uint32_t item, uint32_t count) { who.player->items.counts[item] += count; }

void AnswerItems(PracticeServer&) {}
