#pragma once

#include <string>

/// What the team screens say when something is refused or fails.
struct TeamTexts
{
    static std::string Pending(), AlreadyJoinedTeam(), LevelNotEnough(), TeamIsFull(), NetworkIsUnstable(), InappropriateMessage(),
        NeedWaitToRequestHeart(), AlreadyHaveManyHeart(), AlreadyHelped(), KickedMemberId(), InvalidName(), InvalidDescription(),
        NameTooShort(), ChatMessageTooLong(int most), NotSupportCharacter();

    /// The chat keeps its notices in English. This gives one in the player's language, for a Text; the names in it show as they were typed.
    static std::string TranslateSystemMessage(const std::string& stored);
};
