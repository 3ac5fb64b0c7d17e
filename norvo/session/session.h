// The open company: whose data these are, who works on them, what he may do; the registry of archives, the
// program's texts, and the alerts that speak to him.
#pragma once

#include "kt4/base/dds.h"
#include "kt4/base/record.h"
#include "kt4/files/store.h"
#include "norvo/session/definition.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct StatusEntry {  // one archive's line of the database's status
    Code archive = 0;
    std::int32_t records = 0;
    std::int32_t changes = 0;  // another value after every change
    bool shared = false;
};

struct FieldOption {  // lies so in the notes of a user
    Code archive = 0;
    Code form = 0;
    Code field = 0;
    std::int32_t option = 0;
};

namespace field_right {  // the option of a user's field, as stored
inline constexpr std::int32_t all = 1;
inline constexpr std::int32_t read_only = 2;
inline constexpr std::int32_t not_editable = 2 | 4;
}

// A list column: where its value lies, and how it is headed.
struct IndexColumn {
    std::string title;
    Kt2DataItem item;
    Kt2DisplayItem shown = 0;
    int width = 0;
    std::array<std::int32_t, 9> path {};  // as stored: how many steps lead to the field, the steps, an option
};

// An archive of the open company. Cards and list windows keep their own state; this is what they share.
struct archinfo {
    const ArchiveDef* definition = nullptr;
    Code code = 0;
    std::int32_t record_length = 0;
    std::int32_t row_length = 0;
    std::vector<Kt2DataItem> layout;      // of the stored record
    std::vector<Kt2DataItem> row_layout;  // of a detail row
    std::vector<IndexColumn> columns;
    std::vector<FieldOption> field_options;  // fields that the user who is logged in may only read
    const StatusEntry* status = nullptr;
    std::int32_t rereads = 0;  // another value: lists read their rows anew, whatever the status says

    bool is_table() const { return definition->flags & archive_flag::table; }
    // Companies, their warehouses and deposits come with the archive: nobody makes or deletes one here.
    bool has_fixed_cards() const { return code == id("TBUT") || code == id("TBMA") || code == id("TBDE"); }
};

struct Session {
    std::int32_t id = 0;
    std::string company_file;  // its path
    std::string archive_name;  // without folder and ending
    std::int32_t company = 0;  // from 0
    std::int32_t warehouse = 0;
    bool previous_year = false;
    std::array<std::byte, 70> common {};
    std::array<std::byte, 946> status {};          // 'SYST'
    std::array<std::byte, 1086> fixed_codes {};    // 'TBXF'
    std::array<std::byte, 1620> user {};           // 'TBPU'
    std::array<std::byte, 876> company_record {};  // 'TBUT'
    std::vector<FieldOption> field_options;
    std::vector<StatusEntry> status_table;
    std::vector<std::unique_ptr<archinfo>> registry;
};

// The one session of this process; valid while company_is_open().
extern Session zrt_udp;
bool company_is_open();
void set_company_open(bool is_open);

archinfo* getnamedarchinfo(Code archive);          // none for an archive without cards
archinfo* archive_of_member(int member);           // by its list or card member
std::int32_t numinfile_from_status(Code archive);  // how many cards it has; -1 where they aren't counted
void invalidate_all_indexes();
// Calculations go by the session's copies of the company's records: called whenever these change.
void set_calculation_settings();

// Binds a record to its archive's layout, so that fields are found by their ids.
Kt2Image LockCard(const archinfo& archive, std::span<std::byte> record);

// ---- Texts, from the program's dictionary

extern SRResFile veltosrb;
Result LoadProgDict();
std::string MGetString(Code text);  // UTF-8; a missing one is reported
std::string MGetString(
    Code text, std::initializer_list<std::string_view> values);  // in place of each %s, %d …
// An entry of one of the dictionary's other tables; empty when there is none.
std::string dictionary_text(Code table, Code entry);
// The codes by which forms and their rules refuse or warn.
constexpr bool refuses(std::int32_t code)
{
    return code <= -2001 && code >= -4000;
}
constexpr bool warns(std::int32_t code)
{
    return code <= -4001 && code >= -5999;
}
std::string form_error_text(std::int32_t code);  // of these; empty when there is none
std::string action_name(Code action);
std::vector<Code> actions_in_order();             // everything that asks for a right
std::vector<std::string> common_list(Code list);  // place 1 first
void set_common_list(
    Code list, std::vector<std::string> texts);  // of those rebuilt from the company's tables

// ---- Rights. Answers other than 0 permit; 0 has been told to the user.

namespace right {
inline constexpr int create = 1;
inline constexpr int open = 2;
inline constexpr int modify = 4;
inline constexpr int remove = 8;
inline constexpr int any = 15;
}
// What the user may do of `mask` with an archive, a print or a job; -1 when nothing limits him there.
std::int32_t get_permission(Code action, int mask);
// What a user may not change in the fields of cards, and the company he is kept to; by his number.
std::vector<FieldOption> read_field_options(std::int32_t user);
std::int32_t permitted_from_id(Code action, int mask);
std::int32_t permitted_on_member(int member, int mask);

// ---- Alerts; more of them in alerts.h

// Shows a form error (answers 1, stay) or asks about a warning (1 = go on correcting, -1 = accept it as it
// is).
std::int32_t formalert(std::int32_t code);
// The buttons: 'fmbt' and 'cont' have OK; 'nosi' answers 0 for Sì, 1 for No; 'fmwa' 0 for Continua, 1 for
// Annulla.
std::int32_t GenericAlert(std::string_view text, int beeps, Code buttons);
// 0 for success and for a warning, which can be passed over; else -1.
constexpr Result pgmcode_is_ok(std::int32_t code)
{
    return code >= 0 || warns(code) ? 0 : -1;
}
std::string refusal_in_words(
    std::int32_t code);  // of a form error; empty for a warning, which needs an answer
void install_alerts();   // from now on Kt2Err shows a window

}
