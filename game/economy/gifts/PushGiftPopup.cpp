/*
 * Shows received gifts with the sender's title and words, and claims them as it leaves.
 * OnWillEnter fills the texts, the drawers and the grid from the parameter. OnWillLeave takes
 * nothing from that parameter: ClaimRewards reads the cached list again by itself.
 */
#include "game/economy/gifts/PushGiftPopup.h"

#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/Prelude.h"
#include "platform/gifts/KasbrinHelper.h"

REGISTER(PushGiftPopup)

void PushGiftPopup::OnWillEnter()
{
    const auto& [rewardInfos, title, description] = Param();
    if (!Assertion::Check(!rewardInfos.empty(), "PushGiftPopup.OnWillEnter : PushGiftPopup get Invalid Param!")) return Close();
    titleText->SetText(title == Q7NPlatform::Kasbrin::KasbrinHelper::GetDefaultTitle() ? Localized("Received Items") : title);
    SetDescription(description);
    rewardDrawerHolder->SetDrawers(rewardInfos);
    SetLayout(int(rewardInfos.size()));
}

void PushGiftPopup::OnWillLeave() { KasbrinRewardHelper::ClaimRewards(); }

/// The sender's words, if there are any, are followed by the service's own list of the gifts. The pictures show those.
void PushGiftPopup::SetDescription(const std::string& description)
{
    // The added line break lets a list at the very start be found too, and it shifts the hit onto
    // the list's dash. For "Hi\n- [shop] ..." the hit is 3, and cutting the trailing line breaks
    // leaves "Hi". Without a list the whole text is kept; with nothing but a list the words are
    // empty.
    const size_t list = std::min(("\n" + description).find("\n- ["), description.size());
    const std::string words = description.substr(0, description.substr(0, list).find_last_not_of('\n') + 1);
    descriptionText->SetText(words.empty() ? Localized("GIFT_HAS_COME") : words);
}

void PushGiftPopup::SetLayout(int count)
{
    // Up to five gifts stand in one row, more are split over two, rounded up. Seven give 4
    // columns, cells of 100, captions of 42 and a height of 270; six give 3 columns, cells of 120,
    // captions of 48 and a height of 300.
    const int columns = count <= 5 ? count : (count + 1) / 2;
    const float side = columns < 4 ? 120 : columns == 4 ? 100 : 85, captionSize = columns < 4 ? 48 : columns == 4 ? 42 : 36;
    gridLayout->SetConstraintCount(columns);
    gridLayout->SetCellSize({side, side});
    for (const auto& drawer : rewardDrawerHolder->GetDrawers()) drawer->SetFontSize(captionSize);
    rewardRoot->SetSize({rewardRoot->Size().x, count <= 5 ? 200.f : columns < 4 ? 300.f : 270.f});
    gridLayout->Arrange();
}

auto PushGiftPopup::Samples() const -> std::vector<Sample>
{
    const RewardInfos many{RewardInfo::Coin(5000), RewardInfo::Hammer(2),     RewardInfo::Line(1),          RewardInfo::Bomb(1),
                           RewardInfo::Rainbow(1), RewardInfo::HeartCount(3), RewardInfo::HeartInfinite(90)};
    return {PushGiftPopupParam{{RewardInfo::Coin(150)}, "Received Items", "- [inventory] Coin : 100\n- [inventory] Coin : 50\n"},
            PushGiftPopupParam{many, "Thank you!", "For your patience.\n- [shop] Jelly Bundle : 1\n"}};
}
