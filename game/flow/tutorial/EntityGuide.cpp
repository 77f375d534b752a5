/*
 * Keeps one stored flag for each guide, which an app update raises and the showing of the guide
 * lowers. OnAppUpdated picks at most one guide by the player's level. ShowTutorialIfCan later
 * shows a guide that is due, but only in a level whose tiles hold the piece it explains.
 */
#include "game/flow/tutorial/EntityGuide.h"

#include "game/app/AppUpdateAssistant.h"
#include "game/data/DataSyncTarget.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/blockers/CustomFillColorPiece.h"
#include "match3/model/IPlayGameController.h"
#include "platform/core/Profile.h"

using namespace Custom;

/// Whatever its key says, true is a guide that is still to be shown.
static ValueAt<bool> IsDue(EntityGuideType type) { return ValueAt<bool>("HAS_SHOWN_ENTITY_GUIDE_OF_" + NameOf(type)); }

static const DataSyncTarget syncsTheGuides([](SyncDataContainer& container)
{
    // Going through all values of the enum means that a new guide is synced without a change here.
    for (const EntityGuideType type : AllOf<EntityGuideType>()) container.AddSyncData(IsDue(type).Key, DataType::Int);
});

REGISTER(ChocolateBasketGuidePopup)
REGISTER(JamJarGuidePopup)

static const ListEntry armsTheGuides(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::EntityGuide,
                                     EntityGuideController::OnAppUpdated);

bool EntityGuideController::NeedShowGuide(EntityGuideType type) { return IsDue(type)(); }
void EntityGuideController::OnShowGuide(EntityGuideType type) { IsDue(type) = false; }

void EntityGuideController::ResetAllRecords()
{
    for (const EntityGuideType type : AllOf<EntityGuideType>()) IsDue(type).Forget();
}

void EntityGuideController::OnAppUpdated(const Version& previous, const Version& current)
{
    const int level = PlayerInfo::HighestEnteredLevelIndex();
    const std::string facts = fmt::format("Ver: {0} >> {1} | Level: {2}", previous.ToString(), current.ToString(), level);
    Q7NLogger::Log("EntityGuideController.OnAppUpdated Start :: {}", facts);
    // Only an update from an older version than this raises a flag, so later updates don't bring a
    // guide back that was already seen.
    if (previous >= Version("23.0725.00"))
        return Q7NLogger::Log("EntityGuideController.OnAppUpdated Skip :: Updated From After 0725: {}", Vorteq::Profile::InstallVersion());
    Q7NLogger::Log("EntityGuideController.OnAppUpdated Check :: {}", facts);
    // Up to level 260 no guide is raised; 261 to 1100 gets JamJar, and from 1101 on it is
    // ChocolateBasket.
    if (level >= 261)
    {
        const EntityGuideType type = level <= 1100 ? EntityGuideType::JamJar : EntityGuideType::ChocolateBasket;
        Q7NLogger::Log("EntityGuideController.OnAppUpdated Set Guide :: {}", NameOf(type));
        IsDue(type) = true;
    }
    Q7NLogger::Log("EntityGuideController.OnAppUpdated End :: Prev {}", facts);
}

template <class GuidePopup> static Task<> ShowGuideIfCan(IPlayGameController& controller, EntityGuideType type, Ref<Entity> targetEntity)
{
    // A guide that isn't due ends here, before the tiles are searched.
    if (!EntityGuideController::NeedShowGuide(type) || controller.CancellationToken().IsCancelled()) co_return;
    // The target entity is only a pattern to compare the tiles with. If none matches, the flag
    // stays up and the guide waits for a later level.
    if (std::ranges::none_of(controller.PlayingTiles(), [&](const Tile* tile) { return tile->HasEntityByMission(*targetEntity); }))
        co_return;
    co_await PopupUtility::ShowAsync<GuidePopup>().OrThrow();
    // The flag is lowered only after the popup was awaited. If showing it throws, this line isn't
    // reached and the guide stays due.
    EntityGuideController::OnShowGuide(type);
}

Task<> EntityGuideController::ShowTutorialIfCan(IPlayGameController& playGameController)
{
    using Basket = CustomDestroyWithMovableBlockerPiece;
    using Jar = CustomFillColorPiece;
    // The guides are awaited in turn, so two that are due in the same level don't open on top of
    // each other.
    co_await ShowGuideIfCan<ChocolateBasketGuidePopup>(playGameController, EntityGuideType::ChocolateBasket,
                                                       New<Basket>(4, 2, Basket::SpreadType::Chocolate));
    co_await ShowGuideIfCan<JamJarGuidePopup>(playGameController, EntityGuideType::JamJar,
                                              New<Jar>(ColorIndex::RANDOM, Jar::RectType::R2X2, Jar::ColorFindType::LeastColor));
}
