// Orders that wait for the distributor, in files that grow until they are sent. An order is in all of its
// files or in none.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/partners/distributor/records.h"
#include "norvo/partners/distributor/sent_order.h"
#include "norvo/session/firm_settings.h"

#include <span>

namespace norvo::distributor {

struct Waiting {
    std::string file;  // its name in the outgoing folder
    std::string records = {};
};

// Two orders of one number couldn't be told apart: the second stays out until the first has gone. `heads` has
// the record that would be added, `number` its column.
Result number_is_free(const std::string& folder, const Waiting& heads, const Column& number);
// The first file is written last: it holds the heads.
Result add_to_files(const std::string& folder, std::span<const Waiting> files, const Column& number);
// Closes them: they go to the folder "Old", with date and time before their names. Nothing is transferred,
// and what is said tells so after `outcome`. Where they can't be moved the order waits on, and `operation`,
// if given, is said to have failed.
void put_away(const std::string& folder, std::span<const Waiting> files, std::string_view outcome,
    SentFile& sent, std::string_view operation = {});
// The same for a line of the menus, which tells it.
void send_waiting(const FirmSettings& agreed, std::span<const Waiting> files, std::string_view outcome,
    std::string_view operation = {});

// With its decimals, as he reads it; zeros at its end give way where there is no room.
Result quantity_in(const Column& column, const rules::Dec& quantity, std::string& text);

// The day on which a row is wanted; one switch of the firm says that it is always the order's own.
DayNumber wanted_on(DayNumber row, DayNumber order_delivery, DayNumber order);

// What is said of a transfer, which always answers -2412: "errore = -2412 - in …", and of the answers that it
// would have fetched.
std::string said_of_transfer(std::string_view operation);
std::string said_of_answers();

}
