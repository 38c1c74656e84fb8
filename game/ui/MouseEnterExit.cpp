/*
 * Asks for enter and exit events only and writes the UIManager's `crashType`: NOTUICAR when the
 * pointer enters, UITYPE when it leaves.
 */
#include "game/ui/MouseEnterExit.h"

#include "engine/classes/Describe.h"
#include "game/ui/UIManager.h"

void MouseEnterExit::Describe(ClassDescription<MouseEnterExit>&) {}

uint32_t MouseEnterExit::ReceivedEvents() const {
    return EventBit(PointerEventKind::PointerEnter) | EventBit(PointerEventKind::PointerExit);
}
void MouseEnterExit::OnPointerEnter(PointerData&) { UIManager::instance()->crashType = CrashType::NOTUICAR; }
void MouseEnterExit::OnPointerExit(PointerData&) { UIManager::instance()->crashType = CrashType::UITYPE; }
