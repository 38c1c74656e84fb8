#pragma once

/// Stands in for the publisher's services while developing. PUBLISHER_ACCOUNT in the environment names a file that only
/// its owner can read: {"token": "...", "user": {"userId": 1, "userName": "..."}, "functions": {"Logout": "Disabled"}}.
/// Crash reports go to "CrashReports.txt" in the player's folder.
class LocalPublisher {
public:
    static bool Start();  ///< false when nobody asked for it
};
