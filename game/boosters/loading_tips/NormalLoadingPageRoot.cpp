/*
 * Builds a tip from the template that belongs to an image type, and enters two ways of choosing
 * one among the loading screens. Either way shows the NormalRoot screen and calls the given method
 * on its component, which gets a type from LoadingData and passes it to ShowLoading.
 */
#include "game/boosters/loading_tips/NormalLoadingPageRoot.h"

#include "engine/scene/Template.h"
#include "foundation/utility/TimeTracker.h"
#include "game/app/loading/LoadingScreens.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"

REGISTER(NormalLoadingPageRoot)

static std::string TemplateOf(LoadingData::LoadingImageType imageType)
{
    // CharacterBoosterRed becomes CharacterTutorialRed, and Line becomes TutorialLine. A new
    // enumerator therefore needs a template named to match.
    constexpr std::string_view character = "CharacterBooster";
    const std::string name(NameOf(imageType));
    return "LoadingRoot/NormalTutorials/" +
           (name.starts_with(character) ? "CharacterTutorial" + name.substr(character.size()) : "Tutorial" + name);
}

void NormalLoadingPageRoot::ActivateBoosterTutorialByLevel()
{
    ShowLoading(LoadingData::GetLoadingImageType(true, Custom::PlayerInfo::HighestEnteredLevelIndex()));
}

void NormalLoadingPageRoot::ShowLoading(LoadingData::LoadingImageType imageType)
{
    if (lastLoadedTutorial) lastLoadedTutorial->DestroyNow();
    const Ref<Template> tip = Template::Named(TemplateOf(imageType));
    // The default tip stands in when no template is found, so it has to be switched before the
    // early return. The former tip is already gone by then.
    defaultTutorial->SetActive(!tip);
    if (!Assertion::Check(bool(tip), "(ShowLoading) prefab is null!")) return;
    lastLoadedTutorial = tip->Make(tutorialRoot);
    lastLoadedTutorial->SetLayerBelow(GetNode().Layer());
}

// ---- its places among the loading screens

namespace
{

using Occasion = LoadingScreens::Occasion;

// The result is true even if Show gives no screen; in that case no tip is chosen.
bool ShowTip(LoadingScreens& screens, const char* caller, void (NormalLoadingPageRoot::*choose)())
{
    // Held until the function returns, so that it spans both showing the screen and making the
    // tip.
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get(fmt::format("SwitchSceneManager.{}", caller));
    if (const Ptr<Node> screen = screens.Show("LoadingRoot/NormalRoot", caller)) (*Ptr(screen->Get<NormalLoadingPageRoot>()).*choose)();
    return true;
}

// Declines with false unless the occasion asks for random loading, while the entry below has no
// condition of its own.
const ListEntry anyTip(LoadingScreens::Choices, LoadingScreens::Place::RandomTip, [](LoadingScreens& screens, const Occasion& occasion)
{ return occasion.randomLoading && ShowTip(screens, "ShowRandomLoading", &NormalLoadingPageRoot::ActivateRandomTutorial); });

const ListEntry tipOfTheLevel(LoadingScreens::Choices, LoadingScreens::Place::TipByLevel, [](LoadingScreens& screens, const Occasion&)
{ return ShowTip(screens, "ShowLoadingByCurrentLevel", &NormalLoadingPageRoot::ActivateBoosterTutorialByLevel); });

}
