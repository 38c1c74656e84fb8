#include "game/render/y_shake.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"

void y_shake::Describe(ClassDescription<y_shake>& about) {
    about.Field("startTime", &y_shake::startTime);
    about.Field("directionStrength", &y_shake::directionStrength);
    about.Field("Speed", &y_shake::Speed);
    about.Field("curve", &y_shake::curve);
}

void y_shake::OnFixedStep() {
    if (timer < startTime) {
        timer += Time::FixedStep();
        return;
    }
    Vector3 position = Place().Position() - shakePosition;
    shakePosition = directionStrength * curve.Evaluate(Speed * (float(Time::GameTime()) - timer));
    Place().SetPosition(position + shakePosition);
}
