/*
 * Gives a boss its health, colour and direction from the level's boss setting, and hides what lies
 * beneath it. In play, placing a boss starts a HideOrRestoreAbility over the tiles it covers;
 * CreateAbility supplies the counterpart that restores them. Both must use the same HideReason and
 * the boss's full rectangle, or something would stay hidden.
 */
#include "match3/gimmicks/BossPiece.h"

#include "match3/abilities/HideOrRestoreAbility.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/RectExtension.h"

using namespace Engine;

namespace Gildrake
{

const BossGlobalSetting& BossPiece::SettingOf(const IGameController& controller)
{
    const auto* setting = controller.GetGlobalSetting<BossGlobalSetting>(GlobalSettingIndex::BOSS);
    if (!setting) throw NullReference("BossGlobalSetting is null!!");
    return *setting;
}

// Null and other kinds give -1. Colours are subtracted as unsigned numbers, which cannot overflow,
// and turned back: 2 against 5 wraps and becomes -3. IsValidMission relies on 0 for an equal boss.
int BossPiece::CompareTo(const Entity* other) const
{
    const BossPiece* boss = other ? other->As<BossPiece>() : nullptr;
    if (!boss) return -1;
    if (const int order = Entity::CompareTo(other)) return order;
    return int(unsigned(Color().Value()) - unsigned(boss->Color().Value()));
}

void BossPiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    Guard([&] { SetDurability(SettingOf(controller).parameter.health); });
}

void BossPiece::OnCreateInGame(IPlayGameController& controller)
{
    // Fetched before anything is set, so a level without the setting throws while the boss is
    // still unchanged.
    const BossGlobalSetting& setting = SettingOf(controller);
    SetDurability(setting.parameter.health);
    SetColor(setting.SpawnColor());
    SetDirection(setting.parameter.spawnDirection);
    justCreated = true;
}

void BossPiece::InitializeAfterCreateEntity(IGameController& controller, Tile& tile)
{
    RectBlocker::InitializeAfterCreateEntity(controller, tile);
    auto* play = dynamic_cast<IPlayGameController*>(&controller);
    // Tested after the base call, when the boss may be gone from the tile. The root tile alone
    // goes on, so a wide boss hides its tiles once.
    if (!play || !IsRootTile(tile) || !tile.HasEntity(*this)) return;

    const std::vector<Tile*> tiles = RectExtension::GetTiles(*this, controller);
    // Goes through a snapshot, so a change to the tile's entities during OnChangeEntity does not
    // disturb the loop.
    for (Tile* covered : tiles)
        for (const Ref<Entity>& entity : covered->Entities().Snapshot())
            if (entity.Get() != this) controller.OnChangeEntity(*covered, *entity);
    New<HideOrRestoreAbility>(tiles, true, HideReason::BOSS_MOVE)->Run(*play, {}).Start();
}

Ref<Ability> BossPiece::CreateAbility(IPlayGameController& controller)
{
    return New<HideOrRestoreAbility>(RectExtension::GetTiles(*this, controller), false, HideReason::BOSS_MOVE);
}

bool BossPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    auto* boss = tile.GetEntity<BossPiece>();
    if (keyCode != 'b' || !boss) return false;
    boss->SetDirection(NextClockwise(boss->Direction()));
    controller.OnChangeEntity(tile, *boss);
    return true;
}

}
