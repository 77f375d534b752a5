#pragma once

#include <span>
#include <string_view>

struct ItemId
{
    static constexpr std::string_view Coin = "coin", Hammer = "hammer", Line = "liner", Bomb = "bomb", Rainbow = "rainbow",
                                      HoneyBrush = "honey_brush", HoneyStick = "honey_stick", MiniBomb = "minibomb",
                                      MagicGlove = "magic_glove", ContinueTicket = "continue_ticket", Heart = "heart",
                                      HeartInBox = "heart_in_box", HeartInfinite = "heart_infinity", InfiniteLine = "line_infinity",
                                      InfiniteBomb = "bomb_infinity", InfiniteRainbow = "rainbow_infinity",
                                      WelcomeBackMove = "welcome_back_move";
};

/// What the game knows of an item that can be a reward. Any other id of the catalogue is simply counted in the wallet.
struct ItemKind
{
    enum Keeping { InWallet, ByHandler, AsTime };

    std::string_view id;
    Keeping keeping = InWallet;
    std::string_view sprite; // with one it can fly to its bar
    bool isHeart = false;
    std::string_view unlimited; // the item that its time makes unlimited

    static ItemKind Of(std::string_view id);
    static std::span<const ItemKind> All();
};
