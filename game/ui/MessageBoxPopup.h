#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "game/ui/Popup.h"

#include <filesystem>

namespace Custom
{

struct MessageBoxTexts
{
    std::string title, message, ok, cancel; // without the last there is nothing to refuse
};

/// Tells a maker something, or asks: true for the first button, false for the other one, nothing when he only closes it.
/// The back key is no answer.
class MessageBoxPopup final : public Popup<MessageBoxTexts, std::optional<bool>>
{
    DESCRIBE(MessageBoxPopup, BasePopupHandler, panel, title, message, ok, cancel, OnClickOk, OnClickCancel)

public:
    static Task<> TellOfLostFile(std::filesystem::path file); // it could not be written

    void OnWillEnter() override;
    void HandleEscapeKey() override {}
    void OnClickOk() { Close(true); }
    void OnClickCancel() { Close(false); }
    std::vector<Sample> Samples() const override;

private:
    void FitPanel();

    Weak<Node> panel;
    Weak<Text> title, message, ok, cancel;
};

}
