#include "ui_framework/makers/GameSpeed.h"

using namespace Engine;

REGISTER(GameSpeed, {"HotKey", "HastenSpeed", "LeftAlt+RightBracket: 게임속도 증가 / faster"},
         {"HotKey", "SlowSpeed", "LeftAlt+LeftBracket: 게임속도 감소 / slower"},
         {"HotKey", "HastenSpeed", "Right: 게임의 속도를 원복/10배로 바꿉니다. / from a tenth to as ever, then to 10 times as fast"},
         {"HotKey", "SlowSpeed", "Left: 게임의 속도를 원복/0.1배로 바꿉니다. / from 10 times to as ever, then to a tenth"},
         {"HotKey", "Pause", "Down: 게임의 속도를 원복/퍼즈합니다. / stops the game, or lets it go on"})
