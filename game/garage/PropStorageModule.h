#pragma once

/// The items that the player owns.
class PropStorageModule {
public:
    void InitPropStorageModule() {}
    void RegisterNetmsgFunc(bool /*bRegist*/) {}
    void ClearData() {}  ///< at logout
    void Destroy() {}
};
