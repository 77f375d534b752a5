/*
 * Blanks the text and waits while Director::IsDirectorPreInitialized is false, then sets the
 * localized string; if the flag is already up, the string is set without a wait.
 */
#include "game/app/loading/LoadingTextSetter.h"

#include "engine/core/Clock.h"
#include "foundation/localization/LocalizationHelper.h"
#include "game/app/Director.h"

REGISTER(LoadingTextSetter)

void LoadingTextSetter::OnStarted()
{
    targetText = GetNode().Get<Text>();
    SetLoadingText().Start();
}

Task<> LoadingTextSetter::SetLoadingText()
{
    if (!Director::IsDirectorPreInitialized)
    {
        targetText->SetText("");
        co_await Frame.Until([] { return Director::IsDirectorPreInitialized; }, WhileInUse());
    }
    targetText->SetText(LocalizationHelper::GetString(LoadingDefaultText, ""));
}
