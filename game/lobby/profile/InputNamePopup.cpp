/*
 * Checks the name at each change and stores it through the team database when OK is pressed.
 * ValidateName decides both the error text and whether OK can be pressed. Store then closes the
 * popup with the name, or leaves it open with an error. With mustInput there is no close button
 * and no escape, and the name is taken even when the server fails.
 */
#include "game/lobby/profile/InputNamePopup.h"

#include "engine/core/Words.h"
#include "engine/text/AsWritten.h"
#include "game/lobby/profile/BadWordFilter.h"
#include "game/Prelude.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using Q7NPlatform::Band::DBErrorCode, Q7NPlatform::Band::TeamDBController;

REGISTER(InputNamePopup)

std::vector<InputNamePopup::Sample> InputNamePopup::Samples() const
{
    return {Sample(), Sample(InputNameParam{.showWarning = true}), Sample(InputNameParam{.mustInput = true})};
}

InputNamePopup::ValidateResult InputNamePopup::ValidateName(std::string_view value)
{
    // Bad words come first, so a short one is reported as bad. Length is counted without the outer
    // blanks: " ab " has 2 and is too short, "a b" has 3 and passes.
    if (!BadWordFilter::IsAllowedAsName(value)) return ValidateResult::BadWord;
    return Trim(value).size() < FewestCharacters ? ValidateResult::TooShort : ValidateResult::OK;
}

void InputNamePopup::OnWillEnter()
{
    param = Param().value_or(InputNameParam());
    closeButton->SetActive(!param.mustInput);
    initMessage->SetActive(!param.showWarning);
    warningMessage->SetActive(param.showWarning);
    // Characters from 128 on are sorted out before std::isalnum, which is not defined for values
    // beyond a byte.
    inputField->Validate = [](const std::string&, char32_t next) -> char32_t
    { return next < 128 && (std::isalnum(int(next)) || next == ' ') ? next : 0; };
    inputField->Changed.Add(*this, &InputNamePopup::OnInputFieldChanged);
    inputField->SetValue("");
    // Sets the first state: an empty name is too short, so OK starts disabled.
    OnInputFieldChanged("");
}

void InputNamePopup::OnInputFieldChanged(const std::string& value)
{
    const ValidateResult result = ValidateName(value);
    nameOnBiscuit->SetText(AsWritten(value));
    okButton->SetInteractable(result == ValidateResult::OK);
    errorMessage->GetNode().SetActive(false);
    if (result != ValidateResult::OK)
        ShowError(result == ValidateResult::TooShort ? "TEAM_NAME_AT_LEAST_THREE" : "Custom_Team_invalid_name");
}

void InputNamePopup::ShowError(const char* key)
{
    errorMessage->GetNode().SetActive(true);
    errorMessage->SetText(fmt::format("<sprite=IconAlert> {}", Localized(key)));
}

/// Blanks are cut off only here: while he writes, another word may follow.
void InputNamePopup::OnClickOK() { Store(std::string(Trim(inputField->Value()))).Start(); }

/// A first name is his at once, and the server hears of it later if need be. The one change counts only when the server has it.
Task<> InputNamePopup::Store(std::string name)
{
    // Held across the wait for the server and released on each way out, the error included.
    const Q7NModule::Core::ScreenMultiLock lock;
    const auto [error] = co_await TeamDBController::Instance().ChangeNameAsync(name);
    const bool isStored = error == DBErrorCode::None || error == DBErrorCode::UserNotJoinTeam;
    if (!isStored && !param.mustInput) co_return ShowError("Custom_Team_network_is_unstable");
    if (!isStored) Q7NPlatform::Band::Band::SetMyUserName(name);
    Close(name);
}
