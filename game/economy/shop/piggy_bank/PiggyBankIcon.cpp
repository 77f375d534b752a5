/*
 * Draws the bank's state on the lobby icon and plays the coins going in. RedrawAll triggers a
 * redraw from the saved count while the icon is enabled. The animations change no stored coins;
 * the helper that awaits them does so afterwards.
 */
#include "game/economy/shop/piggy_bank/PiggyBankIcon.h"

#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/economy/shop/piggy_bank/PiggyBankPopup.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/themes/GlobalFontMaterialData.h"

REGISTER(PiggyBankIcon)

static const ListEntry hasPiggyBankIcon(SideBarController::Icons, 30, [] { return "PiggyBankIcon"; });

bool PiggyBankIcon::CanShow() const { return PiggyBankHelper::IsAvailable(); }

// Sets the resting look again, because an animation cut off by OnDisabled may have left the coin
// visible or the icon at another scale.
void PiggyBankIcon::OnEnabled()
{
    PiggyBankHelper::RedrawAll.Add(*this, &PiggyBankIcon::Refresh);
    coinFullParticle->SetActive(false);
    coinToGet->SetActive(false);
    iconRoot->SetScale(1);
}

void PiggyBankIcon::OnDisabled()
{
    PiggyBankHelper::RedrawAll.Remove(*this);
    // Ends what carries this id, which includes the gain sequence and the delayed hiding of the
    // particle; their callbacks use this icon.
    Tweens::Kill(Id());
}

void PiggyBankIcon::OnClick() { PopupUtility::Show<PiggyBankPopup>(); }

Task<> PiggyBankIcon::RedrawAsync()
{
    using Outlines = Data::GlobalFontMaterialData;
    using Sprites = GlobalDrawSpriteData;
    constexpr Vector3 besideTheCoin{11.2f, 0, 0};

    co_await SideBarIcon::RedrawAsync();
    // The icon may have gone during the wait, so this has to come before its parts are used.
    if (!IsAlive() || !CanShow()) co_return;
    const bool isFull = PiggyBankHelper::IsCoinFull();
    coinCountText->SetText(isFull ? Localized("PIGGY_FULL") : std::to_string(PiggyBankHelper::GetCoinCount()));
    coinCountText->SetStyle(Outlines::Get(isFull ? Outlines::Type::GreenOutLine : Outlines::Type::PurpleDeepOutLine));
    // When full, the coin beside the text is hidden, so the text moves from its offset to the
    // middle.
    coinCountText->GetNode().SetLocalPosition(isFull ? Vector3() : besideTheCoin);
    mainImage->SetSprite(Sprites::Get(isFull ? Sprites::PiggyIconFull : Sprites::PiggyIconNormal));
    textBgImage->SetSprite(Sprites::Get(isFull ? Sprites::IconTitleBgGreen : Sprites::IconTitleBgPurple));
    coinIcon->SetActive(!isFull);
    particle->SetActive(isFull);
    UpdateGauge(PiggyBankHelper::GetCoinCount(), true);
}

void PiggyBankIcon::UpdateGauge(int coinCount, bool instant)
{
    // Strictly more than the maximum, such as 4200 of 4000. A redraw passes the saved count, which
    // is limited to the maximum, so a bank that is just full does not set this off.
    if (coinCount > PiggyBankHelper::MaxCoinCount())
    {
        coinFullParticle->SetActive(true);
        DelayedCall(1.5f, [this] { coinFullParticle->SetActive(false); }).SetId(Id()).SetTarget(*this);
    }
    progress->UpdateGauge(coinCount, PiggyBankHelper::MaxCoinCount(), instant);
}

void PiggyBankIcon::OnGainCoinEach(int gainAmount)
{
    // While the label says full instead of a number, nothing is parsed and the text stays.
    // Otherwise 3950 and 100 stop at 4000.
    if (int shown = 0; FromText(shown, coinCountText->GetText()))
        coinCountText->SetText(std::to_string(std::clamp<int64_t>(int64_t(shown) + gainAmount, 0, PiggyBankHelper::MaxCoinCount())));
}

// The coin grows for 0.3 seconds, jumps from 0.5 and lands at 0.85. Its shrinking would last until
// 1.0, but OnCoinLanded hides it on landing. That also sets the icon to 0.9, from where the last
// tween brings it back to 1.
Task<> PiggyBankIcon::AnimateGain(int coinCount)
{
    coinToGet->SetActive(true);
    coinToGet->SetLocalPosition({-140, 0, 0});
    coinToGet->SetScale(0);
    getCoinCountText->SetText(fmt::format("+{0}", coinCount));
    co_await Sequence::Make()
        .Append(ScaleTo(*coinToGet, 1, 0.3f).SetEase(EaseKind::OutBack))
        .Insert(0.5f, JumpLocalTo(*coinToGet, {}, 70, 0.35f))
        .Insert(0.5f, ScaleTo(*coinToGet, 0, 0.5f).SetEase(EaseKind::InCubic))
        .CallAt(0.85f, [this] { OnCoinLanded(); })
        .Insert(0.85f, ScaleTo(*iconRoot, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 5)))
        .SetId(Id())
        .SetTarget(*this)
        .OnComplete([this]
    {
        OnGainAnimateEnd();
    }).Ended();
}

void PiggyBankIcon::OnCoinLanded()
{
    coinToGet->SetActive(false);
    iconRoot->SetScale(0.9f);
    EffectHandler::CreateEffect("AppearIcon", iconRoot, GetNode().Position());
    SimpleSound::Play("sfx_reward_chest_get_item");
}

void PiggyBankIcon::OnGainAnimateEnd()
{
    Refresh();
    if (PiggyBankHelper::IsCoinFull()) animator->SetTrigger("jump");
}

Task<> PiggyBankIcon::AnimateFull(int coinCount)
{
    coinToGet->SetActive(false);
    getCoinCountText->SetText(fmt::format("+{0}", coinCount));
    animator->SetTrigger("full");
    // Waits for this short delay and not for the end of the animation, so the caller goes on while
    // the pig still moves.
    co_await Frame.Delay(2);
}
