#pragma once

#include "engine/animation/Ease.h"
#include "engine/core/Random.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "game/Prelude.h"

namespace Custom
{

/// A curve as the settings have it: in the text of templates.
struct CurveSetting : Curve
{
    friend Json WriteOwnJson(const CurveSetting& curve);
    friend void ReadOwnJson(CurveSetting& curve, const Json& json);
};

/// A step of the bounce after a fall. Both curves go from a fall of one tile (0) to one of nine or more (1).
struct BounceInfo
{
    DESCRIBE_RECORD(BounceInfo, modifier, second)
    CurveSetting modifier; // how high
    CurveSetting second; // how long it takes up, and down again
};

struct MinMaxParameter
{
    DESCRIBE_RECORD(MinMaxParameter, min, max)
    float min = 0, max = 0;

    float Draw() const { return Random::Range(min, max); }
};

/// How quickly things on the board move: assets/GameParametersManager.json. Seconds, board units and units a second, unless said otherwise.
class GameParametersManager final : public Q7NModule::Utility::SingletonScriptableBase<GameParametersManager>
{
    DESCRIBE(GameParametersManager, void, bounces, endDropSpeed, startDropSpeed, dropAcceleration, afterMatchDelay, swapSpeed, bonusScore,
             tutorialWaitTime, beamChargeInterval, beamStartRandomDelay, beamExpandRandomDuration, beamDisappearRamdomDelay,
             beamFadeDuration, tileVibratePower, tileVibrateSpeed, afterBeamDelay, puzzleModeDelay, puzzleMoveSecond, puzzleMoveEasing,
             puzzleScaleEasing, flyAwaySpeed, flyAwayAngleSpeed, flyAwayLastMaxSpeed, flyAwayLastAcceleration, flyAwayDelay,
             waitTrailSecond, flyAwayDepartureDelay, missionScaleRandomDuration, missionMoveRandomDuration, missionMoveEase,
             lawnMowerMoveDurationPerTile, shockWaveStrength, shockWaveDuration, shockWaveTransmissionTiming, shockWaveComebackTiming,
             treasurePieceMoveDelaySecond, hintAnimDuration, hintMoveDistance, hintMoveBounceDuration, hintMoveBounceDistance, hintShineMax,
             hintScaleMax, hintRotationMax)

public:
    std::string GetPathUnderResourcesFolder() const override { return "GameParametersManager"; }

    std::vector<BounceInfo> bounces;
    /// A fall comes to each tile's centre with the end of a frame, and is even when its speed needs no shorter step for that.
    float endDropSpeed = 1000, startDropSpeed = 0, dropAcceleration = 2000;
    int afterMatchDelay = 100; // milliseconds
    float AfterMatchSeconds() const { return float(afterMatchDelay) * 0.001f; }
    float swapSpeed = 560;
    int bonusScore = 0; // of each step of the bonus time
    float tutorialWaitTime = 0.4f;

    MinMaxParameter beamChargeInterval{0.05f, 0.1f}, beamStartRandomDelay{0, 0.15f}, beamExpandRandomDuration{0.4f, 0.6f},
        beamDisappearRamdomDelay{0, 0.3f};
    float beamFadeDuration = 0.1f, tileVibratePower = 4, tileVibrateSpeed = 13.333333f, afterBeamDelay = 0.4f;

    float puzzleModeDelay = 0.4f, puzzleMoveSecond = 0.4f;
    EaseKind puzzleMoveEasing = EaseKind::InQuad, puzzleScaleEasing = EaseKind::Linear;

    float flyAwaySpeed = 750, flyAwayAngleSpeed = 360, flyAwayLastMaxSpeed = 30, flyAwayLastAcceleration = 15, flyAwayDelay = 0.2f,
          waitTrailSecond = 0.5f, flyAwayDepartureDelay = 0.35f;

    MinMaxParameter missionScaleRandomDuration{0.15f, 0.25f}, missionMoveRandomDuration{0.8f, 1};
    EaseKind missionMoveEase = EaseKind::InOutQuad;
    float lawnMowerMoveDurationPerTile = 0.15f;

    /// How far the pieces around an explosion give way, in hundreds of units; and which shares of the time pass until it reaches the
    /// next tile, and until they turn back.
    float shockWaveStrength = 0.25f, shockWaveDuration = 0.3f, shockWaveTransmissionTiming = 0.4f, shockWaveComebackTiming = 0.4f;

    float treasurePieceMoveDelaySecond = 0.1096173f;
    float hintAnimDuration = 1.6f, hintMoveDistance = 0.15f, hintMoveBounceDuration = 0.3f, hintMoveBounceDistance = 0.3f,
          hintShineMax = 0.12f, hintScaleMax = 1.05f, hintRotationMax = 7;
};

/// The settings, which ship with the game: without them nothing on the board could move, so a missing file throws.
inline GameParametersManager& GameParameters() { return *GameParametersManager::Instance(); }

}
