#pragma once

/// Named sections of the frame, for a profiler. None is built in, so these cost nothing; a section is called by its class
/// and operation ("GameManager.Update").
class ProfileTool {
public:
    static void BeginSample(const char* /*tag*/) {}
    static void EndSample() {}
};

/// Brackets the rest of its block.
struct ProfileSample {
    explicit ProfileSample(const char* tag) { ProfileTool::BeginSample(tag); }
    ~ProfileSample() { ProfileTool::EndSample(); }
    ProfileSample(const ProfileSample&) = delete;
    ProfileSample& operator=(const ProfileSample&) = delete;
};
