/*
 * Turns the error of a team request into a notice on the screen and a line in the log. Say takes
 * its words from NoticeFor, which may choose silence; SayOnTap passes that choice by and uses the
 * general network notice or, for testers, the code's name.
 */
#include "game/lobby/teams/TeamRequest.h"

#include "game/data/Define.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"

static void TellOfRequest(const std::string& notice, Q7NPlatform::Band::DBErrorCode error)
{
    // An empty notice keeps the screen quiet, but the code is still logged.
    if (!notice.empty()) MessageBoxAnim::ShowText(notice, 1000, 1);
    Q7NLogger::Log("TeamRequest: {}", NameOf(error));
}

void TeamRequest::Say(DBErrorCode error)
{
    if (error != DBErrorCode::None) TellOfRequest(NoticeFor(error), error);
}

void TeamRequest::SayOnTap(DBErrorCode error)
{
    const bool isForTesters = Define::IsTesting() && error != DBErrorCode::TransactionFail;
    TellOfRequest(isForTesters ? NameOf(error) : TeamTexts::NetworkIsUnstable(), error);
}

std::string TeamRequest::NoticeFor(DBErrorCode error)
{
    switch (error)
    {
    case DBErrorCode::None:
    // A pending request shows nothing here, yet Say logs it, since it is not None.
    case DBErrorCode::PendingJoinRequest: return "";
    case DBErrorCode::NotExistTeamID:
    case DBErrorCode::TransactionFail: return TeamTexts::NetworkIsUnstable();
    case DBErrorCode::AlreadyHasJoinedTeam:
    case DBErrorCode::AlreadyExistUID: return TeamTexts::AlreadyJoinedTeam();
    case DBErrorCode::TeamIsFull: return TeamTexts::TeamIsFull();
    case DBErrorCode::LevelIsNotEnough: return TeamTexts::LevelNotEnough();
    case DBErrorCode::KickedMemberID: return TeamTexts::KickedMemberId();
    case DBErrorCode::AlreadySendHeart: return TeamTexts::AlreadyHelped();
    default: break;
    }
    // This must come before the grouping below: for ServerError a tester reads the code's name, a
    // player the network notice.
    if (Define::IsTesting()) return NameOf(error);
    using enum DBErrorCode; // no tap goes without an answer
    const bool isOutOfReach = error == NotInitialized || error == NoInternetConnection || error == ServerError || error == UnknownError;
    return isOutOfReach ? TeamTexts::NetworkIsUnstable() : "";
}
