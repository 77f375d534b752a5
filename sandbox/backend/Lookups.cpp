// The services that need no account and keep nothing: is anybody there, what time is it, where am I.
#include "sandbox/backend/WebService.h"
#include "sandbox/Settings.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

namespace
{

Reply TellThatWeAreHere(const Request&) { return Reply::Success(); }

Reply TellCountry(const Request&) { return Reply::Of(Engine::JsonObject{{"country", Settings::Country()}}); }

Reply TellTimeInDigits(const Request&) { return Reply::Text(WorldTime().ToString("yyyyMMddHHmmss")); }

Reply TellTimeInMilliseconds(const Request&) { return Reply::Of(Engine::JsonObject{{"now", int64_t(WorldTime().UnixSeconds() * 1000)}}); }

const WebService entryService({.name = "entry", .routes = {{"", TellThatWeAreHere}}});
const WebService countryService({.name = "country", .routes = {{"", TellCountry}, {"/", TellCountry}}});
const WebService timeService({.name = "time", .routes = {{"/api/time.php", TellTimeInDigits}}});
const WebService timeGateway({.name = "getTime", .routes = {{"", TellTimeInMilliseconds}}});

}

}
