// Places where developers and scripts can show what is going on.
#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Text;
}

class DebugPanel final : public Component {
public:
    static void Describe(ClassDescription<DebugPanel>& about);
    static Ref<DebugPanel> Instance() { return inst; }  ///< the last that started
    void OnStart() override { inst = this; }

    Ref<engine::Text> debugInfo;

private:
    static inline Ref<DebugPanel> inst;
};

class InformationExhibition final : public Singleton<InformationExhibition> {
public:
    static void Describe(ClassDescription<InformationExhibition>& about);
};
