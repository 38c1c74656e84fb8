#pragma once

/// Counts how well the states of other players' cars arrive.
class NetSyncInfo {
public:
    static void Report() {}
    static void ResetCollectionInfo() {}
};
