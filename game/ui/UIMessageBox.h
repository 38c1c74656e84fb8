// A box with a caption, a text and one or two buttons. Needs no table, so it also serves before those are loaded.
#pragma once

#include <string>

#include "game/core/Game.h"

namespace engine {
class Button;
}  // namespace engine

class UIMessageBox {
public:
    enum class MessageBoxButton { OK = 1, Cancel = 2, OKCancel = 3, Close = 4, OKClose = 5, OKCancelClose = 7 };
    using Result = Delegate<MessageBoxButton>;

    static constexpr const char* UIName = "UIMessageBox";
    static constexpr const char* UIAssetBundle = "ui/messagebox";

    /// Shows OK, or OK and Cancel. `resultCall` is told which was pressed; without it the buttons do nothing.
    static void Show(const std::string& caption, const std::string& messageBoxText, MessageBoxButton boxButton,
                     Result resultCall);
    /// Other labels, by text tag, for the box on screen.
    static void SetBtnText(MessageBoxButton boxButton, const std::string& okText, const std::string& cancelText = {});
    static void Close();

private:
    static constexpr int BTN_COUNT = 4;
    static void SetButtonActive(int slot, MessageBoxButton boxButton);
    static void SetLabel(int slot, const std::string& text);

    inline static Ref<Button> btnSet[BTN_COUNT];
    inline static Result resultCall;
};
