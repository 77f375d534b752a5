#pragma once

#include "engine/core/Event.h"
#include "engine/drawing/Image.h"
#include "game/lobby/profile/UserProfileInfo.h"
#include "game/Prelude.h"

namespace Custom::UserProfile
{

/// A player's picture in his frame, wherever he is shown: the template "UserProfileIconView".
class UserProfileIconView : public Component
{
    DESCRIBE(UserProfileIconView, Component, frameImage, iconImage, OnClickIcon)

public:
    Event<> OnClick;

    void SetIcon(const std::optional<UserProfileInfo>& profileInfo); // what is not known is hidden
    void OnClickIcon() { OnClick(); }

private:
    Weak<Image> frameImage, iconImage;
};

}
