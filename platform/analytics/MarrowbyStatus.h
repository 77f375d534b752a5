/*
 * Names five kinds of economy change, each with a number and a text.
 */
#pragma once

#include "foundation/utility/EnumAlt.h"

namespace Q7NModule::CommonLog
{

/// The kind of a change in the economy log.
class MarrowbyStatus : public Utility::EnumAlt<MarrowbyStatus>
{
public:
    using EnumAlt::EnumAlt;
    static const MarrowbyStatus USE, EARN, EARN_AD, EARN_IAP, BUY;
};

// Defined outside the class because its type is incomplete until the closing brace.
inline constexpr MarrowbyStatus MarrowbyStatus::USE{1, "Use"}, MarrowbyStatus::EARN{2, "Earn"}, MarrowbyStatus::EARN_AD{3, "Earn_ad"},
    MarrowbyStatus::EARN_IAP{4, "Earn_iap"}, MarrowbyStatus::BUY{5, "Buy"};

}
