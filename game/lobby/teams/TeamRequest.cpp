#include "game/lobby/teams/TeamRequest.h"

#include "game/data/Define.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"

void TeamRequest::Say(DBErrorCode error)
{
    const std::string notice = NoticeFor(error);
    if (!notice.empty()) MessageBoxAnim::ShowText(notice, 1000, 1);
    if (error != DBErrorCode::None) Q7NLogger::Log("TeamRequest: {}", Engine::NameOf(error));
}

std::string TeamRequest::NoticeFor(DBErrorCode error)
{
    switch (error)
    {
    case DBErrorCode::None:
    case DBErrorCode::PendingJoinRequest: return "";
    case DBErrorCode::NotInitialized:
    case DBErrorCode::NoInternetConnection:
    case DBErrorCode::NotExistTeamID:
    case DBErrorCode::TransactionFail:
    case DBErrorCode::ServerError:
    case DBErrorCode::UnknownError: return TeamTexts::NetworkIsUnstable();
    case DBErrorCode::AlreadyExistUID: return TeamTexts::AlreadyJoinedTeam();
    case DBErrorCode::TeamIsFull: return TeamTexts::TeamIsFull();
    case DBErrorCode::LevelIsNotEnough: return TeamTexts::LevelNotEnough();
    case DBErrorCode::KickedMemberID: return TeamTexts::KickedMemberId();
    case DBErrorCode::AlreadySendHeart: return TeamTexts::AlreadyHelped();
    default: return Define::IsTesting() ? Engine::NameOf(error) : "";
    }
}
