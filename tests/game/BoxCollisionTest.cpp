/*
 * Checks the meeting of moving boxes and the distance from a segment to a box, first on cases
 * small enough to work out by hand, then on random ones against dense sampling. Sampling can miss
 * a contact or the nearest point but cannot invent one, so it bounds the answers strictly from one
 * side only. Fixed seeds bring the same cases in every run.
 */
#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "game/cars/collision/BoxBoundingVolume.h"
#include "game/cars/collision/MathUtil.h"

namespace {

struct Hit {
    bool isHit;
    float time;
    Vector3 point, normal0, normal1;
};
Hit Collide(float time, const BoxBoundingVolume& a, Vector3 va, const BoxBoundingVolume& b, Vector3 vb) {
    Hit hit{};
    hit.isHit =
        BoxBoundingVolume::BoxBoxFindIntersect(time, a, va, b, vb, hit.time, hit.point, true, hit.normal0, hit.normal1);
    return hit;
}
BoxBoundingVolume Cube(Vector3 center) {
    return {Vector3::One(), center, Vector3::Right(), Vector3::Up(), Vector3::Forward()};
}
BoxBoundingVolume RandomBox(Random& random) {
    Quaternion turn =
        Quaternion::Euler(random.Range(0.0f, 360.0f), random.Range(0.0f, 360.0f), random.Range(0.0f, 360.0f));
    Vector3 size{random.Range(0.2f, 2.0f), random.Range(0.2f, 2.0f), random.Range(0.2f, 2.0f)};
    return {size, random.InsideUnitBall() * 6, turn * Vector3::Right(), turn * Vector3::Up(),
            turn * Vector3::Forward()};
}

TEST(BoxCollisionTest, WorkedCases) {
    // Extents are half sizes: the facing sides stand at x = 1 and x = 4, and a gap of 3 closed at
    // speed 6 takes 0.5.
    Hit headOn = Collide(1, Cube({}), {}, Cube({5, 0, 0}), {-6, 0, 0});
    EXPECT_TRUE(headOn.isHit);
    EXPECT_FLOAT_EQ(headOn.time, 0.5f);
    EXPECT_EQ(headOn.point, Vector3(1, 0, 0));
    EXPECT_EQ(headOn.normal0, Vector3(1, 0, 0));
    EXPECT_EQ(headOn.normal1, Vector3(-1, 0, 0));

    EXPECT_EQ(Collide(1, Cube({}), {}, Cube({5, 1.8f, 0}), {-6, 0, 0}).point, Vector3(1, 1, 0));

    // The boxes share 2 along x and z but only 1 along y, so the normal follows y and the point
    // lies midway between 0 and 1; the velocity plays no part.
    Hit overlapping = Collide(1, Cube({}), {}, Cube({0, 1, 0}), {9, 0, 0});
    EXPECT_TRUE(overlapping.isHit && overlapping.time == 0);
    EXPECT_EQ(overlapping.point, Vector3(0, 0.5f, 0));
    EXPECT_EQ(overlapping.normal0, Vector3(0, 1, 0));
    EXPECT_EQ(Collide(0, Cube({}), {}, Cube({}), {}).normal0, Vector3(1, 0, 0));

    // The sevens show that a miss leaves the point as it was: b's underside at y = 2 passes above
    // a's top at 1.
    Hit missed{false, 0, {7, 7, 7}, {}, {}};
    EXPECT_FALSE(BoxBoundingVolume::BoxBoxFindIntersect(1, Cube({}), {}, Cube({5, 3, 0}), {-9, 0, 0}, missed.time,
                                                        missed.point, false, missed.normal0, missed.normal1));
    EXPECT_EQ(missed.point, Vector3(7, 7, 7));
}

/// Two boxes at rest overlap when no corner of their Minkowski difference separates them: sampled densely, point by point.
bool OverlapsSomewhere(const Box& a, const Box& b) {
    constexpr int steps = 8;
    float x, y, z;
    for (int i = 0; i <= steps; ++i)
        for (int j = 0; j <= steps; ++j)
            for (int k = 0; k <= steps; ++k) {
                // Maps 0, 4 and 8 to -extent, 0 and +extent, so b's corners and centre are among
                // the 729 points.
                auto at = [&](int n, int axis) { return (2.0f * n / steps - 1) * b.m_afExtent[axis]; };
                if (MathUtil::Compute(b.GetPoint(at(i, 0), at(j, 1), at(k, 2)), a, x, y, z) == 0) return true;
            }
    return false;
}

TEST(BoxCollisionTest, FindsWhateverSamplingFinds) {
    Random random(5);
    int hits = 0;
    for (int pair = 0; pair < 2000; ++pair) {
        BoxBoundingVolume a = RandomBox(random), b = RandomBox(random);
        Vector3 va = random.InsideUnitBall() * 20, vb = random.InsideUnitBall() * 20;
        Hit hit = Collide(0.5f, a, va, b, vb);
        hits += hit.isHit;
        for (int step = 0; step <= 10; ++step) {
            float time = 0.05f * step;
            Box movedA = a.GetBox(), movedB = b.GetBox();
            movedA.m_kCenter += va * time, movedB.m_kCenter += vb * time;
            if (!OverlapsSomewhere(movedA, movedB)) continue;
            ASSERT_TRUE(hit.isHit) << "pair " << pair;
            // The boxes may have met between two steps, so the found time may be earlier than the
            // sampled one, but not later.
            ASSERT_LE(hit.time, time + 1e-4f) << "pair " << pair;
            break;
        }
    }
    // Answering "hit at time 0" for every pair would pass the loop above; the upper limit catches
    // that.
    EXPECT_GT(hits, 300);
    EXPECT_LT(hits, 1900);
}

TEST(BoxCollisionTest, SegmentDistanceIsTheSmallestOfItsPoints) {
    Random random(9);
    for (int i = 0; i < 2000; ++i) {
        Box box = RandomBox(random).GetBox();
        Segment segment{random.InsideUnitBall() * 8, random.InsideUnitBall() * 8};
        if (i % 4 == 0) segment.m_kDirection = box.m_akAxis[i % 3] * random.Range(0.0f, 5.0f);  // along a face
        if (i % 50 == 0) segment.m_kDirection = {};
        float at, x, y, z, smallest = 1e9f;
        float found = MathUtil::Compute(segment, box, at, x, y, z);
        // The direction carries the segment's whole length, at most 8, so the 401 samples lie no
        // more than 0.02 apart.
        for (int step = 0; step <= 400; ++step)
            smallest = std::min(
                smallest, MathUtil::Compute(segment.m_kOrigin + segment.m_kDirection * (step / 400.0f), box, x, y, z));
        ASSERT_LE(found, smallest + 1e-4f) << i;
        ASSERT_GE(found, smallest - 0.2f) << i;
        ASSERT_GE(at, 0);
        ASSERT_LE(at, 1);
    }
}

}  // namespace
