// The two sign-in providers and the question of tracking. Every phone has the same few people, so that two of them can be one player's.
#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/sdk/AppTracking.h"
#include "engine/sdk/FacebookSdk.h"
#include "engine/sdk/GoogleSignIn.h"
#include "sandbox/Command.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

struct Person
{
    // The id is shared by both providers, which put their own letter before it: 1001 is g1001 at
    // Google and f1001 at Facebook.
    std::string id, givenName, familyName, email;

    std::string Name() const { return givenName + " " + familyName; }
    std::string Picture() const { return fmt::format("https://sandbox.invalid/pictures/{}.png", id); }
};

// The order and the addresses both matter. A choice on the sheet is an index into this array, the
// providers keep pointers to its entries, and Friends tells people apart by address. CompleteLogin
// takes the first entry.
const std::array<Person, 3> people{{{"1001", "Hazel", "Brittle", "hazel@example.invalid"},
                                    {"1002", "Basil", "Toffee", "basil@example.invalid"},
                                    {"1003", "Juniper", "Nougat", "juniper@example.invalid"}}};

constexpr double providerDelay = 0.2; // seconds
constexpr const char* noNetwork = "The provider cannot be reached";

/// Null when the player cancels, or the provider cannot be reached.
Task<const Person*> ChoosePerson(std::string provider, Sheet::Style style)
{
    // The provider's name comes by value, because the coroutine may go on after its caller's text
    // is gone.
    Sheet sheet{
        .style = style, .caption = Spoken("{} (stand-in)", provider), .title = Spoken("Choose an account"), .negative = Spoken("Cancel")};
    // Pushed in the order of the array, so that the answer's choice can be used as an index below.
    for (const Person& person : people) sheet.choices.push_back({person.Name(), person.email});
    const Sheet::Answer answer = co_await Sheet::Show(std::move(sheet));
    // Real time, so a paused or slowed game does not stretch the wait.
    co_await Frame.DelayRealTime(providerDelay);
    // The network is looked at after the choice and the delay, so switching it off while the sheet
    // is up makes the sign-in fail. The choice is read only when the answer's kind is Chosen.
    co_return answer.kind == Sheet::Answer::Chosen && !Settings::IsOffline() ? &people.at(size_t(answer.choice)) : nullptr;
}

class StandInGoogle final : public GoogleSignIn
{
public:
    Task<Answer> SignIn() override
    {
        // Once chosen, the person is remembered, and later calls answer after the delay without a
        // sheet, until SignOut forgets them.
        if (!person) person = co_await ChoosePerson("Google", Sheet::Style::Bottom);
        else co_await Frame.DelayRealTime(providerDelay);
        // Null has two causes, and the network setting is read again to tell them apart.
        if (!person) co_return Answer{.error = Settings::IsOffline() ? noNetwork : "Cancelled"};
        co_return Answer{.user = UserInfo{.sub = "g" + person->id,
                                          .name = person->Name(),
                                          .given_name = person->givenName,
                                          .family_name = person->familyName,
                                          .picture = person->Picture(),
                                          .email = person->email,
                                          .locale = Settings::Get("language", "en"),
                                          .email_verified = true}};
    }
    void SignOut() override { person = nullptr; }

private:
    const Person* person = nullptr;
};

class StandInFacebook final : public FacebookSdk
{
public:
    bool IsInitialized() override { return true; }
    Task<> Init() override { return Task<>::Done(); }
    void ActivateApp() override {}
    void SetDataProcessingOptions(const std::vector<std::string>&, int, int) override {} // it processes none
    // Follows the person alone; there is no separate flag that could disagree with it.
    bool IsLoggedIn() override { return person != nullptr; }
    // The permissions asked for are ignored. The two ways of logging in differ only in the kind of
    // token they give.
    Task<std::optional<LoginResult>> LogInWithReadPermissions(std::vector<std::string>) override { return LogIn(false); }
    Task<std::optional<LoginResult>> LogInWithLimitedTracking(std::vector<std::string>) override { return LogIn(true); }
    void LogOut() override { person = nullptr; }
    // Lets a test driver finish a login that is waiting, and answers false when none is. The
    // account is always the first, Hazel, whatever the token says.
    bool CompleteLogin(const std::string& accessToken) override
    {
        if (!isLoginOpen) return false;
        // Stored before the sheet closes, because closing lets LogIn go on, and LogIn reads it.
        givenToken = accessToken;
        Sheet::Close({Sheet::Answer::Chosen, 0});
        return true;
    }

    Task<GraphResult> GraphGet(std::string query) override
    {
        co_await Frame.DelayRealTime(providerDelay);
        // An empty refusal also proves that somebody is logged in, so person may be followed
        // below. Both this method and CurrentProfile must ask before they touch it.
        if (std::string error = Refusal(); !error.empty()) co_return GraphResult{error};
        // Paths are compared by their beginning, so "/me/friends?limit=50" is answered like
        // "/me/friends", and what follows has no effect.
        if (query.starts_with("me/picture"))
            co_return GraphResult{"", WriteJson(JsonObject{{"data", JsonObject{{"url", person->Picture()}}}})};
        co_return query.starts_with("/me/friends") ? GraphResult{"", Friends()} : GraphResult{"Unknown path"};
    }

    Task<ProfileResult> CurrentProfile() override
    {
        co_await Frame.DelayRealTime(providerDelay);
        if (std::string error = Refusal(); !error.empty()) co_return ProfileResult{{error}};
        co_return ProfileResult{{"", Friends()}, "f" + person->id, person->Picture()};
    }

private:
    Task<std::optional<LoginResult>> LogIn(bool isLimited)
    {
        // Forgets the token of an earlier login, which would otherwise be handed out again when
        // the player chooses by hand.
        givenToken.clear();
        // CompleteLogin is accepted only between this line and the one that lowers the flag, thus
        // also during the provider's delay.
        isLoginOpen = true;
        // A cancelled login puts null here even if somebody was logged in before, and IsLoggedIn
        // then says false.
        person = co_await ChoosePerson("Facebook", Sheet::Style::App);
        isLoginOpen = false;
        if (!person) co_return std::nullopt;
        // A driver's token is passed on unchanged; without one a new token is made for each login.
        const std::string token = givenToken.empty() ? "token-" + NewGuid() : givenToken;
        // Limited tracking fills only the authentication token, with a fresh id beside it.
        // Otherwise only the access token is filled, with the user's id and an end 60 days from
        // now.
        if (isLimited) co_return LoginResult{.authenticationToken = AuthenticationToken{token, NewGuid()}};
        co_return LoginResult{.accessToken = AccessToken{token, "f" + person->id, DateTime::UtcNow().AddDays(60)}};
    }

    // Empty means that the request may go on. Being offline is reported first, even when nobody is
    // logged in.
    std::string Refusal() const { return Settings::IsOffline() ? noNetwork : person ? "" : "Nobody is logged in"; }

    // Everyone but the person logged in is a friend: for Hazel the list holds f1002 and f1003. It
    // has the "data" wrapping that GraphGet returns as it is.
    std::string Friends() const
    {
        JsonArray friends;
        for (const Person& other : people)
            if (&other != person) friends.push_back(JsonObject{{"id", "f" + other.id}, {"name", other.Name()}});
        return WriteJson(JsonObject{{"data", friends}});
    }

    const Person* person = nullptr;
    std::string givenToken; // by a test driver
    bool isLoginOpen = false;
};

/// The phone has no such question until the player or the command has answered it.
class StandInTracking final : public AppTracking
{
public:
    std::optional<ATTrackingAuthorizationStatus> AuthorizationStatus() override
    {
        const std::string answer = Settings::Get("tracking");
        // Nothing stored means not yet asked, which callers must keep apart from a refusal. Any
        // stored word other than "allow" is a refusal.
        if (answer.empty()) return std::nullopt;
        return answer == "allow" ? ATTrackingAuthorizationStatus::AUTHORIZED : ATTrackingAuthorizationStatus::DENIED;
    }
    std::optional<std::string> IdentifierForAdvertising() override
    {
        // Three results are possible: nothing before the question is answered, this phone's
        // identifier after "allow", and the fixed zero text after a refusal.
        if (!AuthorizationStatus()) return std::nullopt;
        return AuthorizationStatus() == ATTrackingAuthorizationStatus::AUTHORIZED ? identifier : "00000000-0000-0000-0000-000000000000";
    }

    std::pair<int, int> SystemVersion() override { return {17, 0}; }
    void RequestAuthorization(std::function<void(ATTrackingAuthorizationStatus)> onDone) override { Ask(std::move(onDone)).Start(); }

private:
    Task<> Ask(std::function<void(ATTrackingAuthorizationStatus)> onDone)
    {
        // The question is put once. With an answer stored, by the sheet or by the command, onDone
        // gets it without a sheet.
        if (!AuthorizationStatus())
        {
            const Sheet::Answer answer = co_await Sheet::Show({.title = Spoken("Allow this game to track your activity across other apps?"),
                                                               .positive = Spoken("Allow"),
                                                               .negative = Spoken("Ask app not to track"),
                                                               .isDismissible = false})
                                             .OrThrow();
            // Must be stored before the last line, which follows the status without testing it.
            // Either word is non-empty, so there is a value by then.
            Settings::Set("tracking", answer.kind == Sheet::Answer::Positive ? "allow" : "deny");
        }
        onDone(*AuthorizationStatus());
    }

    // Made with the object, so it stays the same through a run and is new at the next start.
    std::string identifier = NewGuid();
};

const Part signInPart([]
{
    Service<GoogleSignIn>::Install(std::make_shared<StandInGoogle>());
    Service<FacebookSdk>::Install(std::make_shared<StandInFacebook>());
    Service<AppTracking>::Install(std::make_shared<StandInTracking>());
});

const Command trackingCommand("tracking", "allow|deny", "answers the system's question whether apps may track", [](const Words& words)
{
    if (words[0] != "allow" && words[0] != "deny") throw std::invalid_argument("usage: sandbox tracking allow|deny");
    // Stores the same words as the sheet does, so the command can answer before the game asks. It
    // can change an answer but not take it back to unasked.
    Settings::Set("tracking", words[0]);
    return words[0] == "allow" ? "apps may track" : "apps may not track";
});

}

}
