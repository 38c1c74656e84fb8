-- with --server 9
-- Where no server answers, the player reads it and can try again.
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin", 10)
for attempt = 1, 2 do
    WaitFor("UIMessageBox", 20)
    Press("UIMessageBox/btn3")
    WaitUntilGone("UIMessageBox")
    Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
end
