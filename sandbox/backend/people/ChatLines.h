#pragma once

#include <string>
#include <vector>

namespace Sandbox
{

enum class Temper { Warm, Merry, Brief };
enum class Language { English, Korean, Japanese, Spanish }; // what these people speak

/// What people say to their mates.
struct ChatLines
{
    enum class Occasion {
        Welcome, // somebody has joined the team
        Newcomer, // the speaker has
        Hello, // in answer to a greeting
        Answer, // to whatever was said
        AnswerToQuestion,
        GivesLife,
        ThanksForLife,
        AsksForLives,
        Congratulation, // on the level that a mate has come to
        OwnProgress, // the level that the speaker has come to
        Morning,
        Evening
    };

    /// All lines for this, those of the temper first. Who speaks takes the first that was not said today; if there is none, he is
    /// silent. The level is for Congratulation and OwnProgress.
    static std::vector<std::string> For(Occasion occasion, Temper temper, Language language, int level = 0);
};

}
