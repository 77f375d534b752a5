/*
 * Shows a question with two buttons, using the four texts just as the caller hands them over,
 * already localized, and answers with the button that closed it.
 */
#include "game/lobby/teams/CommonTwoButtonPopup.h"

#include "game/Prelude.h"

using namespace Custom;

REGISTER(CommonTwoButtonPopup)

void CommonTwoButtonPopup::OnWillEnter()
{
    title->SetText(Param().title);
    message->SetText(Param().message);
    greenText->SetText(Param().greenButtonText);
    redText->SetText(Param().redButtonText);
}

auto CommonTwoButtonPopup::Samples() const -> std::vector<Sample>
{
    return {Sample({Localized("Custom_Team_Leave_Title"), Localized("Custom_Team_Leave_Desc"), Localized("Cancel"),
                    Localized("Custom_Team_Leave_Button")})};
}
