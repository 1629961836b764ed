/*
 * Names the mailbox events and fixes the type of the value that goes with them.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

struct MailSummary;

namespace Events {

// A letter's id; 0 stands for all letters without items, as in `deleteMail`.
inline constexpr EventOf<int32_t> deleteEmail{"deleteEmail"};
inline constexpr EventOf<> email{"email"};
inline constexpr EventOf<int32_t> emailData{"emailData"};
inline constexpr EventOf<> EmailYiJianLingQu{"EmailYiJianLingQu"};
inline constexpr EventOf<MailSummary> selectedEmail{"selectedEmail"};
inline constexpr EventOf<int32_t> toReceive{"toReceive"};

}  // namespace Events
