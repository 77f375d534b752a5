#pragma once

#include "game/levels/CurrentGameData.h"
#include "match3/blockers/Collector.h"

namespace Custom
{

/// A colour collector as this game has it: only plain pieces count, and of two with the same order the later one queues behind.
template <std::derived_from<Entity> Base> class PlainPieceCollector : public Base
{
public:
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override
    {
        if (!this->IsRootTile(tile)) return;
        for (int& order = this->parameter.Order; this->IsOrderTaken(controller) && order < std::numeric_limits<int>::max(); ++order)
            if (controller.View()) // who only measures a level plays it hundreds of times
                Q7NLogger::LogError("({}.InitializeAfterCreateEntityInGame) Lock Order Already Exist!! (order: {}, level: {})",
                                    this->ClassName(), order, CurrentGameData::LevelIndex());
        Base::InitializeAfterCreateEntityInGame(controller, tile);
        Q7NLogger::Log("InitializeAfterCreateEntityInGame: Added entity to Pieces (color: {}, order: {}).", this->Color().Value(),
                       this->Order());
    }

protected:
    using Base::Base;

    bool Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const override
    {
        return destroyedEntity.Index() == EntityIndex::NORMAL_PIECE && Base::Collects(destroyedEntityTile, destroyedEntity);
    }
};

}
