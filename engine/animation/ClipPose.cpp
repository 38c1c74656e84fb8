/*
 * Connects the tracks of a clip to the objects and fields they drive, and calls the clip's events.
 * Bind looks up every target by name once and stores a setter for each, so that Apply has only
 * curves to evaluate and setters to call in each frame. CallEvents works on the same root and
 * clip, but leaves it to the caller to say which span of time has passed and whether the
 * performance is still wanted. A track that can't be bound is logged and left out, and the others
 * still play.
 */
#include "engine/animation/ClipPose.h"

#include "engine/animation/AnimationClip.h"
#include "engine/classes/Convert.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

float ValueAt(const AnimationTrack& track, size_t curve, float seconds) {
    return track.curves[curve].Evaluate(seconds);
}
Vector3 VectorAt(const AnimationTrack& track, float seconds) {
    return {ValueAt(track, 0, seconds), ValueAt(track, 1, seconds), ValueAt(track, 2, seconds)};
}

/// A value of the kind that the field has now.
Value FieldValueAt(const AnimationTrack& track, const Value& now, float seconds) {
    size_t count = track.curves.size();
    auto at = [&](size_t curve) { return ValueAt(track, curve, seconds); };
    // This asks for the kind and not the value: As gives a pointer, so a bool that is false now
    // passes as well. Curves yield numbers, hence the threshold: 0.5 is still false.
    if (now.As<bool>()) return at(0) > 0.5f;
    // One curve changes only the alpha and keeps the present red, green and blue; three set the
    // colour and keep the present alpha; four set it all.
    if (auto* color = now.As<Color>())
        return count == 1 ? Color{color->r, color->g, color->b, at(0)}
                          : Color{at(0), at(1), at(2), count > 3 ? at(3) : color->a};
    if (count == 1) return at(0);
    if (count == 2) return Vector2{at(0), at(1)};
    if (count == 3) return Vector3{at(0), at(1), at(2)};
    return Vector4{at(0), at(1), at(2), at(3)};
}

}  // namespace

void ClipPose::Bind(SceneObject& newRoot, std::shared_ptr<const AnimationClip> newClip) {
    // Players bind before every advance, so the same pair must cost next to nothing. It also means
    // that a child added later is not found until another clip or root is bound.
    if (root.Get() == &newRoot && clip == newClip) return;
    root = &newRoot;
    // Bindings point into the tracks of this clip, so the pose has to share its ownership for as
    // long as they are used.
    clip = std::move(newClip);
    bindings.clear();
    if (!clip) return;
    for (const AnimationTrack& track : clip->tracks) BindTrack(track);
}

void ClipPose::BindTrack(const AnimationTrack& track) {
    Ref<SceneObject> object = track.object.empty() ? root : root->Place().Find(track.object);
    if (!object) {
        Log::Warning("animation clip " + clip->name + ": " + root->Name() + " has no child " + track.object);
        return;
    }
    size_t count = track.curves.size();
    // Checks the number of curves before a setter is stored, since the setters read their curves
    // by fixed index.
    auto bind = [&](size_t wanted, Object* target, auto set) {
        if (count == wanted) bindings.push_back({&track, target, set});
        else
            Log::Error("animation clip " + clip->name + ": " + track.drives + " wants " + ToText(int(wanted)) +
                       " values");
    };
    Transform& place = object->Place();
    if (track.drives == "position")
        return bind(3, &place, [](Object& o, const Binding& b, float t) {
            static_cast<Transform&>(o).SetLocalPosition(VectorAt(*b.track, t));
        });
    if (track.drives == "rotation")
        return bind(3, &place, [](Object& o, const Binding& b, float t) {
            static_cast<Transform&>(o).SetLocalEulerAngles(VectorAt(*b.track, t));
        });
    // A single curve scales evenly: 1.2 becomes (1.2, 1.2, 1.2).
    if (track.drives == "scale" && count == 1)
        return bind(1, &place, [](Object& o, const Binding& b, float t) {
            float scale = ValueAt(*b.track, 0, t);
            static_cast<Transform&>(o).SetLocalScale({scale, scale, scale});
        });
    if (track.drives == "scale")
        return bind(3, &place, [](Object& o, const Binding& b, float t) {
            static_cast<Transform&>(o).SetLocalScale(VectorAt(*b.track, t));
        });
    // Only a rect may get this setter, because it casts to RectTransform. On any other transform
    // the track falls through to BindField, which reports it as missing.
    if (track.drives == "anchoredPosition" && place.IsRect())
        return bind(2, &place, [](Object& o, const Binding& b, float t) {
            static_cast<RectTransform&>(o).SetAnchoredPosition({ValueAt(*b.track, 0, t), ValueAt(*b.track, 1, t)});
        });
    if (track.drives == "active")
        return bind(1, object.Get(), [](Object& o, const Binding& b, float t) {
            static_cast<SceneObject&>(o).SetActive(ValueAt(*b.track, 0, t) > 0.5f);
        });
    BindField(track, *object);
}

void ClipPose::BindField(const AnimationTrack& track, SceneObject& object) {
    Component* found = nullptr;
    const FieldInfo* field = nullptr;
    size_t dot = track.drives.find('.');
    if (dot != std::string::npos) {
        // "Image.color" asks the object for its Image component and that for its field "color". An
        // unknown type, component or field leaves `field` null and ends in the error below.
        const ClassInfo* type = ClassInfo::Find(track.drives.substr(0, dot));
        found = type ? object.GetComponent(*type) : nullptr;
        field = found ? found->Class().FindField(track.drives.substr(dot + 1)) : nullptr;
    } else if (track.drives == "alpha") {
        // A group fades by its alpha, a single control by that of its colour.
        for (const char* name : {"alpha", "color"})
            for (Component* component : object.Components())
                if (!field && (field = component->Class().FindField(name))) found = component;
    }
    if (!field || field->isReadOnly) {
        Log::Error("animation clip " + clip->name + ": " + object.Name() + " has no " + track.drives);
        return;
    }
    auto set = [](Object& o, const Binding& b, float t) {
        Value owner = Ref<Object>(&o);
        // The present value is read first, because it decides the kind to write and supplies the
        // parts of a colour that have no curve.
        b.field->Set(&o, FieldValueAt(*b.track, b.field->Get(&o, owner), t), nullptr);
    };
    bindings.push_back({&track, found, set, field});
}

void ClipPose::Apply(float seconds) const {
    for (const Binding& binding : bindings)
        if (Object* target = binding.target.Get()) binding.set(*target, binding, seconds);
}

void ClipPose::CallEvents(float after, float until, const std::function<bool()>& isWanted) const {
    if (!clip || clip->events.empty()) return;
    auto events = clip->events;  // a call may add to them, or bind another clip
    Ref<SceneObject> object = root;
    for (const AnimationEvent& event : events) {
        // The span leaves out its start and includes its end, so that consecutive frames neither
        // miss nor repeat an event: one at 0.2 is called on the way from 0.1 to 0.2, and not again
        // from 0.2 to 0.3. An event at 0 therefore needs `beforeStart` as the start.
        if (event.time <= after || event.time > until) continue;
        // Asked anew before each call, since the previous one may have destroyed the object,
        // stopped the clip or started another.
        if (!object || !isWanted()) return;
        std::vector<Value> arguments;
        if (!event.argument.empty()) arguments.push_back(event.argument);
        Guarded("animation event", [&] { object->SendMessage(event.operation, arguments); });
    }
}

}  // namespace engine
