-- publisher {"token": "t0k3n-of-the-walk", "user": {"userId": 12345, "userName": "Ada"}, "functions": {"SwitchAccount": "Disabled"}}
-- Whoever comes from the publisher needs no other account, and is known the next time.
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
assert(not GameConfig.Instance.isShowAccount and GameConfig.Instance.isShowLogout)
