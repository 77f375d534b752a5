/*
 * Writes the loading text once the string tables can supply it. Until then the text is blank, so
 * the template's words do not show.
 */
#include "game/ui/LoadingTextSetter.h"

#include "engine/core/Clock.h"
#include "foundation/localization/LocalizationHelper.h"

using namespace Engine;

REGISTER(LoadingTextSetter)

void LoadingTextSetter::OnStarted()
{
    targetText = GetNode().Get<Text>();
    SetLoadingText().Start();
}

Task<> LoadingTextSetter::SetLoadingText()
{
    // Asks for the very text that is needed, so the wait ends only when that key can be found.
    const auto areTablesThere = [] { return LocalizationHelper::TryGetString(LoadingDefaultText).has_value(); };
    if (!areTablesThere())
    {
        targetText->SetText("");
        co_await Frame.Until(areTablesThere, WhileInUse());
    }
    targetText->SetText(LocalizationHelper::GetString(LoadingDefaultText, ""));
}
