// Runs callbacks for interface events. A view lists them in its file, code adds them; subclasses may replace the
// handling of single kinds by overriding the operation and naming the kind in ReceivedEvents.
#pragma once

#include <vector>

#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerData.h"

namespace engine {

class EventTrigger : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<EventTrigger>& about);

    struct Entry {
        PointerEventKind kind = PointerEventKind::PointerClick;
        Delegate<PointerData&> callback;
        static void Describe(ClassDescription<Entry>& about);
    };
    std::vector<Entry> entries;

    const Entry* FindEntry(PointerEventKind kind) const;  ///< the first of that kind, or null
    /// Adds to the entry of that kind, making it when there is none.
    void AddListener(PointerEventKind kind, Delegate<PointerData&> callback);

    uint32_t ReceivedEvents() const override;  ///< the kinds in the list
    void OnPointerEnter(PointerData& data) override { Run(PointerEventKind::PointerEnter, data); }
    void OnPointerExit(PointerData& data) override { Run(PointerEventKind::PointerExit, data); }
    void OnPointerDown(PointerData& data) override { Run(PointerEventKind::PointerDown, data); }
    void OnPointerUp(PointerData& data) override { Run(PointerEventKind::PointerUp, data); }
    void OnPointerClick(PointerData& data) override { Run(PointerEventKind::PointerClick, data); }
    void OnInitializePotentialDrag(PointerData& data) override { Run(PointerEventKind::InitializePotentialDrag, data); }
    void OnBeginDrag(PointerData& data) override { Run(PointerEventKind::BeginDrag, data); }
    void OnDrag(PointerData& data) override { Run(PointerEventKind::Drag, data); }
    void OnEndDrag(PointerData& data) override { Run(PointerEventKind::EndDrag, data); }
    void OnDrop(PointerData& data) override { Run(PointerEventKind::Drop, data); }
    void OnScroll(PointerData& data) override { Run(PointerEventKind::Scroll, data); }
    void OnSelect(PointerData& data) override { Run(PointerEventKind::Select, data); }
    void OnDeselect(PointerData& data) override { Run(PointerEventKind::Deselect, data); }
    void OnUpdateSelected(PointerData& data) override { Run(PointerEventKind::UpdateSelected, data); }
    void OnMove(PointerData& data) override { Run(PointerEventKind::Move, data); }
    void OnSubmit(PointerData& data) override { Run(PointerEventKind::Submit, data); }
    void OnCancel(PointerData& data) override { Run(PointerEventKind::Cancel, data); }

protected:
    void Run(PointerEventKind kind, PointerData& data);  ///< the entries of that kind, in order
};

}  // namespace engine
