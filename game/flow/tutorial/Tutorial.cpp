/*
 * Converts a lesson step between the form stored in the file and the form that the popup plays.
 * Reading builds the masks in a fixed order, board, boosters, mission, and the TutorialInfo
 * constructor then looks at the first of them to settle how the step is left. Writing finds the
 * masks again by kind. The lookups return pointers into the step's own mask list, which hold until
 * that list changes or goes away.
 */
#include "game/flow/tutorial/Tutorial.h"

using Trigger = TutorialInfo::TutorialTrigger;
using MaskKind = MaskInfo::Kind;

TutorialInfo::TutorialInfo(std::string description, TutorialTrigger trigger, TextPos textPos,
                           std::optional<TutorialAnimInfo> tutorialAnimInfo, std::vector<MaskInfo> masks)
    : description(std::move(description)), maskInfos(std::move(masks)), textPos(textPos), tutorialAnimInfo(tutorialAnimInfo),
      continueTrigger(trigger)
{
    // Reads the member, since the parameter masks has been moved from. One masked cell turns SWAP
    // into TOUCH_BOARD, because a swap needs two; USE_BOOSTER stays, as a booster can be aimed at
    // one cell. Several cells keep the trigger given.
    if (maskInfos.empty() || maskInfos[0].kind == MaskKind::Mission) continueTrigger = Trigger::CLICK_CONTINUE;
    else if (maskInfos[0].IsBooster()) continueTrigger = Trigger::CLICK_BOOSTER;
    else if (maskInfos[0].maskedTileCoords.size() == 1 && trigger != Trigger::USE_BOOSTER) continueTrigger = Trigger::TOUCH_BOARD;
}

TutorialInfo::TutorialInfo(std::string description, TextPos textPos, std::optional<TutorialAnimInfo> animation, std::vector<MaskInfo> masks)
    : TutorialInfo(std::move(description), Trigger::SWAP, textPos, animation, std::move(masks))
{
    // The SWAP passed above has become TOUCH_BOARD if the first mask has a single cell; that turns
    // into USE_BOOSTER with a pointer, else CLICK_CONTINUE. Two cells keep SWAP.
    if (continueTrigger == Trigger::TOUCH_BOARD) continueTrigger = animation ? Trigger::USE_BOOSTER : Trigger::CLICK_CONTINUE;
}

static const MaskInfo* FirstMask(const std::vector<MaskInfo>& masks, const auto& isWanted)
{
    const auto found = std::ranges::find_if(masks, isWanted);
    return found == masks.end() ? nullptr : &*found;
}

const MaskInfo* TutorialInfo::Mask(MaskKind kind) const
{
    return FirstMask(maskInfos, [kind](const MaskInfo& mask) { return mask.kind == kind; });
}
const MaskInfo* TutorialInfo::BoardMask() const { return FirstMask(maskInfos, &MaskInfo::IsBoard); }
const MaskInfo* TutorialInfo::BoosterMask() const { return FirstMask(maskInfos, &MaskInfo::IsBooster); }

TutorialInfo TutorialConverter::ConvertData2Info(const TutorialInfoData& data)
{
    using MaskType = TutorialInfoData::MaskType;
    std::vector<MaskInfo> masks;
    // The board mask goes first because the constructor judges by maskInfos[0]: with a board mask
    // of two cells and a booster the stored trigger stands, while a booster alone forces
    // CLICK_BOOSTER.
    if (data.boardMaskType == MaskType::Interactable) masks.push_back({MaskKind::TileInteractable, data.boardMaskCoordinates});
    if (data.boardMaskType == MaskType::NotInteractable) masks.push_back({MaskKind::TileNotInteractable, data.boardMaskCoordinates});
    for (const auto& [maskType, boosterType] : data.boosterMasks)
    {
        if (maskType == MaskType::Interactable) masks.push_back({MaskKind::BoosterActive, {}, BoosterType(boosterType)});
        if (maskType == MaskType::NotInteractable) masks.push_back({MaskKind::BoosterNotActive, {}, BoosterType(boosterType)});
    }
    if (data.isOnMissionMask) masks.push_back({MaskKind::Mission});

    std::optional<TutorialAnimInfo> animation;
    // Booster type 0 means that the pointer is at the cell; with another number the cell is
    // dropped.
    if (data.animType != TutorialInfoData::TutoAnimType::None)
        animation = {data.animType, data.animBoosterType == 0 ? std::optional(data.animPosition) : std::nullopt,
                     BoosterType(data.animBoosterType)};
    return {data.description, data.continueTrigger, data.textPos, animation, std::move(masks)};
}

TutorialInfoData TutorialConverter::ConvertInfo2Data(const TutorialInfo& info)
{
    using MaskType = TutorialInfoData::MaskType;
    TutorialInfoData data;
    data.description = info.description;
    data.textPos = info.textPos;
    data.continueTrigger = info.continueTrigger;

    // A step without a pointer is written with type None, which ConvertData2Info reads back as no
    // pointer.
    const TutorialAnimInfo animation = info.tutorialAnimInfo.value_or(TutorialAnimInfo{TutorialInfoData::TutoAnimType::None});
    data.animType = animation.animType;
    data.animPosition = animation.cell.value_or(TutorialCell());
    data.animBoosterType = int(animation.boosterType);

    const MaskInfo* const touchable = info.Mask(MaskKind::TileInteractable);
    // The stored form has room for one board mask; an interactable one wins over the other kind.
    if (const MaskInfo* board = touchable ? touchable : info.Mask(MaskKind::TileNotInteractable))
    {
        data.boardMaskType = touchable ? MaskType::Interactable : MaskType::NotInteractable;
        data.boardMaskCoordinates = board->maskedTileCoords;
    }
    for (const auto& [kind, maskType] :
         {std::pair(MaskKind::BoosterActive, MaskType::Interactable), {MaskKind::BoosterNotActive, MaskType::NotInteractable}})
        for (const MaskInfo& mask : info.maskInfos)
            if (mask.kind == kind) data.boosterMasks.push_back({maskType, int(mask.boosterType)});
    data.isOnMissionMask = info.Mask(MaskKind::Mission) != nullptr;
    return data;
}
