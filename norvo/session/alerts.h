// The program speaks to the user beyond the fixed sets of buttons of GenericAlert: failures in words,
// questions that are answered with a verb, and an alert that stays open while work goes on.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/geometry.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace norvo {

// The way to tell any failure. `what` is a sentence that says what didn't happen and what is safe: "La
// scheda non è stata salvata."; why it didn't and what to do follow from the code. What nobody foresaw goes
// into the archive's log. Success and a stop by the user say nothing. Answers the code.
Result tell_failure(Result code, std::string_view what);
// Why, and what to do: of a refusal, a warning, the disk or the database. Empty for a code without words.
std::string failure_in_words(std::int32_t code);

// True for the first verb; '&' stands before the access letters. Return and Escape take the second, so
// that haste loses nothing. As soon as it `is_over` it closes by itself, as a no.
bool agreed(std::string_view question, std::string_view doing, std::string_view leaving = "Annu&lla",
    const std::function<bool()>& is_over = {});
// The same after a command that the person has just given: Return takes the first verb, Escape the other.
bool confirmed(std::string_view question, std::string_view doing, const std::function<bool()>& is_over = {},
    std::string_view leaving = "Annu&lla");

// Waits for an answer, as GenericAlert does, or until there is nothing left to tell.
void tell_until(std::string_view text, const std::function<bool()>& is_over);

// An alert that doesn't wait: long work listens to it between its steps. It closes with its handle, at the
// latest. A place of 0, 0 is the middle of the desk.
struct MessageAlert;
using MessageAlertHandle = std::shared_ptr<MessageAlert>;
MessageAlertHandle OpenMessageAlert(std::string_view text, int beeps, Code buttons, Point top_left = {});
std::int32_t Listen2MessageAlert(const MessageAlertHandle& alert);  // as GenericAlert; -1 = no answer yet
void CloseMessageAlert(MessageAlertHandle& alert);

// Before work that needs the archive to itself: 0, or the refusal, which has been told.
Result server_and_noclients();
Result more_than_one_client();

void local_check4ierr();  // says how many internal errors the archive's log holds, if any

}
