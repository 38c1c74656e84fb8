// Builds the parts of a rider around their joints. Both parts of a joint end in the same ball, so that nothing opens
// when it bends.
#pragma once

#include "tools/pack/riders/RiderShape.h"
#include "tools/pack/riders/Surface.h"

namespace riders {

/// Where the joints are, before the figure is scaled to its height.
struct RiderJoints {
    explicit RiderJoints(const RiderShape& shape);
    Vector3 waist, neck, shoulder;  ///< the right one
    static constexpr float upperArm = 0.285f, forearm = 0.25f;
};

Surface BuildLegs(const RiderShape& shape, const RiderClothes& clothes);      ///< as they stand
Surface BuildChest(const RiderShape& shape, const RiderClothes& clothes);     ///< around the waist
Surface BuildHead(const RiderShape& shape);                                   ///< neck and face
Surface BuildHair(const RiderShape& shape);                                   ///< with beard and glasses
Surface BuildUpperArm(const RiderShape& shape, const RiderClothes& clothes);  ///< the right one, hanging from its joint
Surface BuildForearm(const RiderShape& shape, const RiderClothes& clothes);
Surface BuildHand(const RiderShape& shape, const RiderClothes& clothes, const std::string& grip);

}  // namespace riders
