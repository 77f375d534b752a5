#include "game/analytics/TesterLog.h"

#include "game/data/Define.h"
#include "game/Prelude.h"

[[clang::no_destroy]] static std::map<TesterLog::Kind, std::vector<std::string>> reported;

void TesterLog::Add(std::string_view message, Kind kind)
{
    if (!Define::IsTesting()) return;
    const std::string_view prefix = kind == Kind::Custom      ? "(Custom) "
                                    : kind == Kind::Marrowby  ? "(Marrowby) "
                                    : kind == Kind::PushAlarm ? "(Alarm Register) "
                                                              : "";
    if (kind != Kind::All) reported[kind].emplace_back(message);
    Q7NLogger::Log("[CustomLogger] {}", reported[Kind::All].emplace_back(fmt::format("{}{}", prefix, message)));
}

const std::vector<std::string>& TesterLog::Lines(Kind kind) { return reported[kind]; }
