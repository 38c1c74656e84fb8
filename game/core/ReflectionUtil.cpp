#include "game/core/ReflectionUtil.h"

#include "engine/classes/ClassInfo.h"

namespace {

bool IsPlainParameter(const Value& value) {
    if (auto* list = value.As<std::shared_ptr<Container>>()) return !(*list)->IsMap();
    return value.As<bool>() || value.As<int64_t>() || value.As<double>() || value.As<Vector3>() ||
           value.As<Quaternion>();
}

bool IsReference(const Value& value) {
    return value.As<std::string>() || value.As<Ref<Object>>() || value.As<Record>() ||
           value.As<std::shared_ptr<Container>>();
}

}  // namespace

void ReflectionUtil::CopyComponentParm(Component* srcComp, Component* targetComp) {
    if (!srcComp || !targetComp) return;
    for (const ClassInfo* type = &srcComp->Class(); type; type = type->base)
        for (auto& field : type->fields) {
            const FieldInfo* target = field->isForTemplates ? targetComp->Class().FindField(field->name) : nullptr;
            if (!target || target->isReadOnly) continue;
            Value value = field->Get(srcComp, Ref<Object>(srcComp));
            if (IsPlainParameter(value)) target->Set(targetComp, value, nullptr);
        }
}

void ClassUtil::SetClassFieldsNull(Object& model) {
    for (auto& field : model.Class().fields)
        if (!field->isReadOnly && !field->isStatic && IsReference(field->Get(&model, Ref<Object>(&model))))
            field->Set(&model, Value(), nullptr);
}
