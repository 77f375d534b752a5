#pragma once

#include "engine/interface/InputField.h"
#include "game/ui/Popup.h"

struct InputNameParam
{
    bool showWarning = false; // it is the one change that he has
    bool mustInput = false; // it stays until he has a name
};

/// Asks the player for the name under which others see him, and stores it. Gives the name, or nothing.
class InputNamePopup : public Popup<std::optional<InputNameParam>, std::string>
{
    DESCRIBE(InputNamePopup, BasePopupHandler, okButton, closeButton, inputField, errorMessage, initMessage, warningMessage, nameOnBiscuit,
             OnClickOK)

public:
    enum class ValidateResult { OK, BadWord, TooShort };
    static constexpr size_t FewestCharacters = 3;
    static ValidateResult ValidateName(std::string_view value);

    void OnWillEnter() override;
    void OnClickOK();
    bool CanEscape() const override { return !param.mustInput && BasePopupHandler::CanEscape(); }
    std::vector<Sample> Samples() const override;

private:
    void OnInputFieldChanged(const std::string& value);
    void ShowError(const char* key);
    Task<> Store(std::string name);

    Weak<Control> okButton;
    Weak<InputField> inputField;
    Weak<Text> errorMessage, nameOnBiscuit;
    Weak<Node> closeButton, initMessage, warningMessage;
    InputNameParam param;
};
