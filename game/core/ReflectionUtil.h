#pragma once

#include <vector>

#include "game/core/Game.h"

/// Works on the fields that a class describes.
class ReflectionUtil {
public:
    /// Numbers, switches, vectors, rotations and lists cross over; texts, colours and references stay as they are.
    static void CopyComponentParm(Component* srcComp, Component* targetComp);
};

class ClassUtil {
public:
    /// Empties every reference, text and list that the object's own class holds, so that nothing is kept alive by it.
    static void SetClassFieldsNull(Object& model);
};
