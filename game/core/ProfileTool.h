#pragma once

/// Named sections of the frame, for a profiler, which sets itself as the listener. Without one they cost next to nothing.
/// A section is called by its class and operation ("GameManager.Update").
class ProfileTool {
public:
    static void BeginSample(const char* tag) {
        if (listener) listener(tag);
    }
    static void EndSample() {
        if (listener) listener(nullptr);
    }

    static inline void (*listener)(const char* tag) = nullptr;  ///< told each begin, and each end as null
};

/// Brackets the rest of its block.
struct ProfileSample {
    explicit ProfileSample(const char* tag) { ProfileTool::BeginSample(tag); }
    ~ProfileSample() { ProfileTool::EndSample(); }
    ProfileSample(const ProfileSample&) = delete;
    ProfileSample& operator=(const ProfileSample&) = delete;
};
