#pragma once

// What most files of the game use, compiled once. Only headers that seldom change: a change to one compiles the game anew.
#include "engine/scene/Precompiled.h"

#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/PlayGameController.h"
#include "ui_framework/pages/PageController.h"

#include "game/analytics/LogHelper.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/RewardInfo.h"
#include "game/data/SavedValue.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelPageParameters.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/PlayPageParam.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/Popup.h"
