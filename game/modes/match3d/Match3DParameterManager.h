#pragma once

#include "engine/drawing/Renderer.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "game/Prelude.h"

namespace Custom::Match3D
{

/// How the sweets fall and fly: assets/Match3DParameterManager.json. Points, seconds, and multiples of the earth's gravity.
class Match3DParameterManager final : public Q7NModule::Utility::SingletonScriptableBase<Match3DParameterManager>
{
    DESCRIBE(Match3DParameterManager, void, mass, drag, angularDrag, scaleUp, dropDrag, dropGravityScale, normalGravityScale,
             waitToDropStopSpeed, boardMinZ, flyingSpeed, scaleDuration, rotateRatio, moveSpeed, matchFirstMoveDuration,
             matchSecondMoveDuration, matchMoveOffsetX, matchMoveOffsetY, matchScale, touchCorrectionRadius, entityLayer, frontOfUILayer,
             tutorialLayer, floorLayer, frontWallLayer, shuffleWaitTime, shuffleMinForce, shuffleMaxForce, shuffleMaxHeight,
             shuffleMinRotatePower, shuffleMaxRotatePower, shuffleGravityScale, shuffleGravityRollBackWaitTime, revertTime,
             revertRotatePower, revertScaleDuration, dronePosY, readyBoosterDroneLaserDuration, timerPosYWhenManyBoosters,
             miniTimerCorrectionOffset, emojiScale, emojiDestScale)

public:
    std::string GetPathUnderResourcesFolder() const override { return "Match3DParameterManager"; }

    // ---- the heap
    float mass = 0, drag = 0, angularDrag = 0, dropDrag = 0;
    float dropGravityScale = 0, normalGravityScale = 0;
    float waitToDropStopSpeed = 0; // what moves more slowly has come to lie
    float boardMinZ = 0; // the floor of the box

    // ---- a touch, and the way into the tray
    float touchCorrectionRadius = 0; // so far beside a sweet a finger still means it
    float scaleUp = 0; // under the finger
    float scaleDuration = 0, flyingSpeed = 0, rotateRatio = 0; // it grows, then flies, and turns in a part of that time
    float moveSpeed = 0; // from slot to slot

    // ---- three that meet: first they rise and part, then they run into each other
    float matchFirstMoveDuration = 0, matchMoveOffsetX = 0, matchMoveOffsetY = 0;
    float matchSecondMoveDuration = 0, matchScale = 0;

    // ---- layers: what a finger can take, what a lesson is about, the box, and what lies before all of the screen
    std::string entityLayer, tutorialLayer, floorLayer, frontWallLayer;
    SortingLayer frontOfUILayer{};

    // ---- back onto the heap
    float revertTime = 0, revertRotatePower = 0, revertScaleDuration = 0;

    // ---- a heap that is mixed: it is thrown up, and falls again
    float shuffleMinForce = 0, shuffleMaxForce = 0, shuffleMaxHeight = 0; // speeds, and where they end
    float shuffleMinRotatePower = 0, shuffleMaxRotatePower = 0;
    float shuffleGravityScale = 0, shuffleGravityRollBackWaitTime = 0, shuffleWaitTime = 0;

    // ---- for boosters that the game does not have yet
    float dronePosY = 0, readyBoosterDroneLaserDuration = 0, timerPosYWhenManyBoosters = 0, miniTimerCorrectionOffset = 0;
    float emojiScale = 0, emojiDestScale = 0;
};

/// They ship with the game: without them nothing would fall or fly, so a missing file throws.
inline Match3DParameterManager& Match3DParameters() { return *Match3DParameterManager::Instance(); }

}
