/*
 * Shows the place behind the lobby with two images: bgImage holds what is seen at rest and
 * animationBgImage what comes in. A change loads both, plays "change", and then gives both the new
 * sprite. Snow, petals and butterflies follow the name of the sprite in bgImage, so SetEffectByBg
 * has to run after that is set. A change of season waits in SeasonThemeHelper::ThemeChange until
 * the entry has ended, and an event's backdrop is made and removed apart from the images.
 */
#include "game/lobby/episodes/EpisodeBgView.h"

#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/SeasonThemeHelper.h"
#include "game/lobby/episodes/NewEpisodePopup.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(ValentineFlowerEffectHandler)
REGISTER(EpisodeBgView)

void ValentineFlowerEffectHandler::SetFlowerEffect(SortingLayer sortingLayerName, int sortingOrder)
{
    // The template may still be missing after this; then no petals fall and those already there
    // stay.
    if (!goEffectPrefab) goEffectPrefab = Template::Named(BGFlowerEffect::TemplateName);
    if (!goEffectPrefab) return Q7NLogger::Log("goEffectPrefab is null! Is this LowSpecDevice?");
    Stop();
    goEffect = goEffectPrefab->Make(effectRoot ? effectRoot.IfAlive() : &GetNode());
    if (auto* effect = goEffect->Get<BGFlowerEffect>()) effect->Init(sortingLayerName, sortingOrder);
}

void ValentineFlowerEffectHandler::Stop()
{
    if (goEffect) goEffect->Destroy();
    goEffect = nullptr;
}

// ---- at rest

void EpisodeBgView::SetBgByCurrentProgress()
{
    ShowBackdrop();
    if (!SeasonThemeHelper::ThemeChange) return ShowCurrent();
    if (!bgImage->GetSprite()) SetPrevThemeBG(); // or a new lobby would stand before nothing until then
    AnimateThemeChange().Start();
}

// Both images get the same sprite, so it does not matter which of them the animator shows next.
void EpisodeBgView::ShowCurrent()
{
    const Ref<Sprite> place = LevelEpisodeData::GetCurrentMainBg();
    bgImage->SetSprite(place);
    animationBgImage->SetSprite(place);
    SetEffectByBg();
}

// The effects are those of the former place, as they go by bgImage; the new ones come with
// SetBgByCurrentProgress after the animation.
void EpisodeBgView::SetBgPrev()
{
    ShowBackdrop();
    bgImage->SetSprite(LevelEpisodeData::GetPrevMainBg());
    animationBgImage->SetSprite(LevelEpisodeData::GetCurrentMainBg());
    SetEffectByBg();
}

void EpisodeBgView::SetPrevThemeBG() { bgImage->SetSprite(SeasonThemeHelper::LoadPrevBgSprite()); }

void EpisodeBgView::IterateBg() { bgImage->SetSprite(LevelEpisodeData::GetNextMainBg()); }

void EpisodeBgView::SetEffectByBg()
{
    if (!Assertion::Check(bool(bgImage->GetSprite()), "(SetEffectByBg) Bg is null !!!")) return bgImage->SetSprite("MainBG/bg_001");
    // Part of the name is enough, so variants of a background share its effect.
    const auto shows = [this](std::string_view name) { return bgImage->GetSprite()->Name().find(name) != std::string::npos; };
    for (const Weak<Node>& butterfly : butterflies) butterfly->SetActive(!shows(LevelEpisodeData::ChristmasBgImageName));
    // Both effects go before one is set, or snow would go on falling over the next place.
    effectHandler->RemoveEffect();
    valentineFlowerEffectHandler->Stop();
    if (shows(LevelEpisodeData::ChristmasBgImageName)) effectHandler->SetSnowEffect(SortingLayer::Default, 1);
    if (shows(LevelEpisodeData::ValentineBgImageName)) valentineFlowerEffectHandler->SetFlowerEffect(SortingLayer::Default, 1);
}

// ---- to another place

Task<> EpisodeBgView::Change()
{
    animator->Play("change");
    SimpleSound::Play("next_episode");
    co_await Frame.Delay(0.5, WhileInUse());
}

Task<> EpisodeBgView::AnimateEpisodeChange()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    SetBgPrev();
    animator->Play("idle");
    if (LevelEpisodeData::IsEpisodeBg()) co_await PopupUtility::ShowAsync<NewEpisodePopup>();
    entered.ThrowIfCancelled();
    {
        // The lock covers just the animation. The popup before it needs the player's touches.
        const Q7NModule::Core::ScreenLock lock;
        co_await Change().OrThrow();
    }
    SetBgByCurrentProgress();
}

Task<> EpisodeBgView::AnimateThemeChange()
{
    const auto isAtRest = [] { return !SwitchSceneManager::OnLoading && Lobby::Instance->IsEnterProcessEnd(); };
    // The former season stays up until the loading and all steps of the entry are over.
    co_await Frame.Until(isAtRest, Lobby::WhileEntered());
    // Each call of SetBgByCurrentProgress while the flag is set starts another of these waits. The
    // exchange lets the first one through, and the others end here.
    if (!std::exchange(SeasonThemeHelper::ThemeChange, false)) co_return;
    SetPrevThemeBG();
    animationBgImage->SetSprite(LevelEpisodeData::GetCurrentMainBg());
    animator->Play("idle");
    co_await Change().OrThrow();
    ShowCurrent();
}

// ---- while an event has the map

void EpisodeBgView::ShowBackdrop()
{
    const char* const name = NextToPlay::Backdrops.FirstAnswer();
    // A backdrop of the same name is kept, so its animation does not start again; another one, or
    // one that nobody names any more, is destroyed.
    if (backdrop && (!name || backdrop->GetNode().Name() != name)) std::exchange(backdrop, nullptr)->GetNode().Destroy();
    if (!name || backdrop) return;
    const Ref<Template> found = Template::Named(name);
    if (Assertion::Check(bool(found), fmt::format("(ShowBackdrop) there is no {}", name)))
        backdrop = found->Make(backdropParent)->Get<Animation>();
}

// Needs an event that already names a backdrop whose template exists, since it is used without a
// check.
Task<> EpisodeBgView::BringBackdrop()
{
    ShowBackdrop();
    // Hidden at once, or it would stand there for the 0.9 in which the old place leaves.
    backdrop->GetNode().SetActive(false);
    animator->SetTrigger("hide");
    co_await Frame.Delay(0.9, WhileInUse());
    backdrop->GetNode().SetActive(true);
    backdrop->SetTrigger("in");
    SimpleSound::Play("trophy_appear");
    co_await Frame.Delay(3, WhileInUse());
    animator->SetTrigger("idle");
}
