#pragma once

#include "engine/core/Task.h"
#include "engine/scene/Node.h"
#include "game/lobby/profile/UserProfileIconView.h"

namespace Custom::UserProfile
{

/// The player's own look in the lobby's top bar. It opens his profile.
class ProfileTopUI : public Component
{
    DESCRIBE(ProfileTopUI, Component, iconView)

public:
    /// Of the one that is shown, for the lesson that points at it.
    [[clang::no_destroy]] static inline Weak<Node> IconObject;

    /// Not before the server's record is known: a first look drawn now would take the place of the one that he has there.
    Task<> SetUserProfile();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Weak<UserProfileIconView> iconView;
};

}
