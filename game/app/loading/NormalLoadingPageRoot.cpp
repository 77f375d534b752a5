/*
 * Shows one tutorial tip on the loading screen, picked by the highest level the player has
 * entered. The image type becomes a template path, and the tip is made from it under tutorialRoot.
 */
#include "game/app/loading/NormalLoadingPageRoot.h"

#include "engine/scene/Template.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"

using namespace Engine;

REGISTER(NormalLoadingPageRoot)

static std::string TemplateOf(LoadingData::LoadingImageType imageType)
{
    constexpr std::string_view character = "CharacterBooster";
    const std::string name(NameOf(imageType));
    // A type named CharacterBoosterX gives CharacterTutorialX, while a type named Y gives
    // TutorialY.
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
    // Set both ways on each call, since an earlier one may have left the default on. It fills in
    // when the tip has no template.
    defaultTutorial->SetActive(!tip);
    if (!Assertion::Check(bool(tip), "(ShowLoading) prefab is null!")) return;
    lastLoadedTutorial = tip->Make(tutorialRoot);
    lastLoadedTutorial->SetLayerBelow(GetNode().Layer());
}
