/*
 * Confirms who works on the company and manages passwords. get_user_and_or_passw runs a modal
 * window whose form check, cfp_userpw, authenticates and leaves the confirmed record number in a
 * Login; for an opening company take_user then loads that record into zrt_udp.user, which
 * user_name and user_number read. Changing a password and switching passwords on or off both pass
 * through the same log-in first. A new password is typed in a second modal window and written
 * while the user's record is locked.
 */
#include "norvo/shell/login.h"

#include "common/errors.h"
#include "common/network.h"
#include "database/client.h"
#include "database/marks.h"
#include "database/network/codes.h"
#include "database/network/door_codes.h"
#include "kt4/base/text.h"
#include "kt4/windows/window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/field_text.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"
#include "norvo/shell/menus.h"
#include "norvo/shell/settings.h"
#include "norvo/tables/users.h"
#include "records/TBPU.h"

#include <cstdlib>

namespace norvo {

static constexpr int login_window = 1098;
static constexpr int new_password_window = 1097;
static constexpr int most_attempts = 3;

static constexpr Code user_field = id("PUUT");
static constexpr Code password_field = id("PUPW");
static constexpr Code form_object = id("FM01");
static constexpr Code buttons_object = id("butt");

namespace {

// Lives on the stack of get_user_and_or_passw and reaches the window procedure as a pointer, so it
// must outlast the modal run. The user stays 0 until an attempt is confirmed.
struct Login {
    LoginMode mode;
    std::int32_t user = 0;  // the record that this attempt confirmed
    int failures = 0;
};

std::string form_text(FMDesc& form, Code field)
{
    return std::string(stored_text(field_bytes(FMKt2Image(form), field)));
}

// The text goes into the form's image first; the update then lets the field take it over.
void set_form_text(FMDesc& form, Code field, std::string_view text)
{
    store_text(field_bytes(FMKt2Image(form), field), text);
    ignore(FMFieldUpdate(form, field), "the field is in the form");
}

// The star is part of the stored name and is the sole sign of an administrator: "*ANNA" is one,
// "ANNA" and an empty name are not.
bool is_administrator(std::string_view name)
{
    return name.starts_with('*');
}

std::string name_in(std::span<const std::byte> record)
{
    return std::string(RecordView<TBPU::Stored>(record).characters(TBPU::PUUT));
}

// Who logged in here last; at first the system's user. The archive itself names nobody before the password.
std::string proposed_user()
{
    // Preferences hold UTF-8 and the form does not; take_user makes the opposite conversion when
    // it saves the name.
    if (const std::string last = get_ctring_from_prefs(kept_text::last_user); !last.empty())
        return from_utf8(last);
    // USER may be unset, and a string must not be built from null; the name is then empty and
    // show_login starts in the user field.
    const char* system_user = std::getenv("USER");
    return from_utf8(system_user ? system_user : "");
}

// Accepts only the user that this very attempt confirmed, and for privileged commands only an administrator.
std::int32_t cfp_userpw(Login& login, FMDesc& form)
{
    // Cleared first, so that a number from an earlier attempt cannot count for this one.
    login.user = 0;
    std::string name = form_text(form, user_field);
    const std::string password = form_text(form, password_field);
    Result answer = ZRTAuthenticateUser(name, password, &login.user);
    // Someone who types "ANNA" with the password of "*ANNA" fails at first and passes on the
    // second call. Only a wrong password leads to this retry; a lost connection or a full server
    // is reported as it is.
    if (answer == database::code::wrong_password && !is_administrator(name)) {
        name.insert(0, 1, '*');  // nobody needs to type it
        answer = ZRTAuthenticateUser(name, password, &login.user);
    }
    // Zero accepts the form. A valid ordinary user in administrator mode does not pass: his number
    // is cleared and he gets one of the wrong password refusals below.
    if (answer >= 0 && login.user > 0 && (login.mode != LoginMode::administrator || is_administrator(name)))
        return 0;
    login.user = 0;
    if (answer == database::code::too_many_attempts)
        return refusal::too_many_attempts;
    if (is_loss_of_connection(answer))
        return refusal::archive_unreachable;
    if (answer == database::code::user_at_limit)
        return refusal::too_many_users;
    return password.empty() && !holds_the_archive() ? refusal::wrong_password_from_afar
                                                    : refusal::wrong_password;
}

void show_login(Window* window, WMRecord* record, const Login& login)
{
    // Indexed by the value of LoginMode, so both must keep the same order: company, administrator,
    // own.
    static constexpr Code titles[] = {id("T000"), id("T001"), id("T002")};
    WM_Show(record, titles[static_cast<int>(login.mode)]);
    const FormHandle form = object_form(record, form_object);
    if (!form)
        return;
    // In own mode the name comes from the session's record, which take_user must have filled
    // before. The other two modes do not need it.
    const std::string name = login.mode == LoginMode::company ? proposed_user()
        : login.mode == LoginMode::administrator              ? from_utf8(MGetString(id("ADMI")))
                                                              : name_in(zrt_udp.user);
    set_form_text(*form, user_field, name);
    // Outside company mode the question is about one given user, so the name is shown but cannot
    // be changed.
    if (login.mode != LoginMode::company)
        ignore(
            FMSetOpt(*form, user_field, forms::field_flag::not_editable, true), "the field is in the form");
    // Starts in the password field when a name is already there, otherwise in the name field.
    WM_Focus(window, record, form_object, name.empty() ? 1 : 2);
}

std::int32_t userpw_proc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    Login& login = *reinterpret_cast<Login*>(record_owner(record));
    if (message == WMMessage::open_layout) {
        WMSetField(
            record, form_object, [&login](FMDesc& form, Code, int phase, std::span<std::byte> refused_item) {
                // Authentication waits for the whole form. Other phases pass with 0, so moving
                // between fields does not cost an attempt at the server.
                if (phase != form_phase::accept_ends && phase != form_phase::whole)
                    return 0;
                store_little<std::int32_t>(refused_item.data(), 1);  // the password is what gets typed again
                return cfp_userpw(login, form);
            });
    } else if (message == WMMessage::set) {
        show_login(window, record, login);
    } else if (message == WMMessage::action && object == buttons_object) {
        // Button 2 gives up, and because it is tested first the form is not checked. Otherwise a
        // result of zero or less means accepted and closes with 1. Refusals one and two leave the
        // window open; the third shows the alert and closes with -1.
        if (data == 2 || WMGetWindow(window, record) <= 0) {
            set_close_request(record, data == 2 ? -1 : 1);
        } else if (++login.failures == most_attempts) {
            GenericAlert(
                "La combinazione Utente/Parola chiave è stata sbagliata per 3 volte.", 1, id("fmbt"));
            set_close_request(record, -1);
        }
    }
    return 0;
}

std::int32_t newpw_proc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // The caller's optional is filled only on acceptance, so giving up leaves it without a value.
    auto& password = *reinterpret_cast<std::optional<std::string>*>(record_owner(record));
    if (message == WMMessage::open_layout) {
        WMSetField(record, form_object, [](FMDesc& form, Code, int phase, std::span<std::byte> refused_item) {
            const bool whole = phase == form_phase::accept_ends || phase == form_phase::whole;
            // Two empty fields are equal too, so an empty password passes here; whether it may be
            // stored is decided at the write.
            if (!whole || form_text(form, 1) == form_text(form, 2))
                return 0;
            store_little<std::int32_t>(refused_item.data(), 1);
            return refusal::passwords_differ;
        });
    } else if (message == WMMessage::set) {
        WM_Focus(window, record, form_object, 1);
    } else if (message == WMMessage::action && object == buttons_object) {
        if (data == 2) {
            set_close_request(record, -1);
        } else if (WMGetWindow(window, record) <= 0) {
            // The check has just found both fields equal, so the first is enough.
            password = form_text(*object_form(record, form_object), 1);
            set_close_request(record, 1);
        }
    }
    return 0;
}

// A damaged archive gets a message with its own name in it; other results go through the general
// one. Callers only need to stop on false.
bool is_readable(Result read)
{
    if (read == database::code::archive_damaged)
        GenericAlert(MGetString(id("ARDA"), {zrt_udp.archive_name}), 1, id("fmbt"));
    else
        ignore(tell_failure(read, {}), "it is told");
    return read.ok();
}

}

// From now on he works here; the next log-in proposes him.
bool take_user(std::int32_t user)
{
    // Reads straight into the session's record. On failure the field options and the remembered
    // name stay as they were.
    if (!is_readable(ZRTGetRecordFromRecID(id("TBPU"), user, zrt_udp.user)))
        return false;
    // Must follow the read, because user_number takes the number from the record just loaded.
    zrt_udp.field_options = read_field_options(user_number());
    put_ctring_from_prefs(kept_text::last_user, to_utf8(name_in(zrt_udp.user)));
    return true;
}

bool get_user_and_or_passw(LoginMode mode)
{
    const Result passwords = ZRTNeedsUserName();
    if (!is_readable(passwords))
        return false;
    // With passwords off a company opens without a question and record 1 becomes the user. The
    // other modes still show the window, even when passwords are off.
    if (mode == LoginMode::company && passwords == passwords_off)
        return take_user(1);
    Login login {mode};
    const ModalMenus menus;
    const int answer = run_modal(open_modal({.descriptor = login_window, .title = MGetString(id("LOGI"))},
        userpw_proc, reinterpret_cast<std::intptr_t>(&login)));
    // The session's user changes only in company mode. An administrator who confirms a privileged
    // command does not replace the person at work.
    return answer == 1 && login.user > 0 && (mode != LoginMode::company || take_user(login.user));
}

std::string user_name()
{
    return to_utf8(name_in(zrt_udp.user));
}

// The number kept in the user's record, not the record's position in the archive; the functions
// that lock, read or write need the latter.
std::int32_t user_number()
{
    return RecordView<TBPU::Stored>(zrt_udp.user)[TBPU::PUNU];
}

std::optional<std::string> get_new_passw()
{
    std::optional<std::string> password;
    const ModalMenus menus;
    // The modal answer is not needed: the optional alone tells whether a password was chosen.
    run_modal(open_modal({.descriptor = new_password_window, .title = MGetString(id("NEWP"))}, newpw_proc,
        reinterpret_cast<std::intptr_t>(&password)));
    return password;
}

static Result write_password(std::int32_t user, std::string_view password)
{
    // Works on a buffer of its own, as large as the session's record. The caller must hold the
    // lock, since the whole record is read, changed and put back, and a change made by others in
    // between would be lost.
    std::array<std::byte, sizeof zrt_udp.user> record {};
    if (const Result read = ZRTGetRecordFromRecID(id("TBPU"), user, record); read < 0)
        return read;
    store_new_password(record, password);
    return ZRTPutRecordFromRecID(id("TBPU"), user, record);
}

static bool choose_password(std::int32_t user)
{
    // Asked before locking, so the record is not held while someone is typing.
    const std::optional<std::string> password = get_new_passw();
    if (!password)
        return false;
    if (ZRTLock(id("TBPU"), user) < 0) {
        formalert(refusal::card_in_use);
        return false;
    }
    const Result written = write_password(user, *password);
    // Released before any message appears, whether or not the write succeeded, so an open alert
    // does not keep others out.
    ZRTUnlock(id("TBPU"), user);
    if (written == database::code::administrator_needs_password)
        formalert(written.code);
    else if (written < 0)
        Kt2Err(written, id("CHPW"), {}, 0);
    return written >= 0;
}

void change_password()
{
    if (!get_user_and_or_passw(LoginMode::own))
        return;
    // The first four bytes of the user's record serve as the key for index 1, which yields the
    // record number that locking and writing need. Zero or less means not found, and nothing is
    // changed.
    const std::int32_t user
        = ZRTKey2RecID(id("TBPU"), 1, std::span<const std::byte>(zrt_udp.user).first(sizeof(std::int32_t)));
    if (user > 0)
        choose_password(user);
}

static std::string administrators_without_password()
{
    std::string names;
    Record<TBPU::Stored> user;
    KeyEntry entry;
    // Walks index 1 from row 1 until a read is not ok. With "*ANNA" unmarked, "*UGO" marked and
    // "LIA" unmarked, only "*ANNA" is listed.
    for (int row = 1; ZRTGetData(TBPU::code, 1, data_nth, row, entry, user).ok(); ++row)
        if (is_administrator(name_in(user.bytes()))
            && !is_marked(user.bytes(), database::Mark::password_is_token))
            add_to_list(names, user[TBPU::PUUT]);
    return names;
}

// Passwords are worth nothing while the administrator has none: he chooses his before they are switched on.
void switch_tbpu_mode()
{
    if (!get_user_and_or_passw(LoginMode::administrator))
        return;
    // Kept from before the switch, because it decides the new state and, afterwards, which message
    // is shown.
    const bool were_off = ZRTNeedsUserName() == passwords_off;
    std::int32_t without_password = 0;
    const std::string administrator = from_utf8(MGetString(id("ADMI")));
    // If the empty password is accepted, the administrator has none and must choose one now;
    // giving up leaves the mode unchanged. If it is rejected, the step is skipped.
    if (were_off && ZRTAuthenticateUser(administrator, "", &without_password) >= 0
        && !choose_password(without_password))
        return;
    // The old "off" is the new "on": true switches passwords on, false switches them off.
    const Result switched = ZRTSetTBPUMode(were_off);
    // The switch can still be refused because of other administrators, so the alert names those
    // whose records lack the mark.
    if (switched == database::code::administrator_needs_password) {
        GenericAlert(MGetString(id("PWNO"), {administrators_without_password()}), 1, id("fmbt"));
        return;
    }
    if (!switched.ok())
        return Kt2Err(switched, id("SWPU"), {}, 0);
    // Reached only after a successful switch, so the menu and the message agree with the database.
    set_tbpu_mode_menu();
    GenericAlert(MGetString(were_off ? id("PWON") : id("PWOF")), 0, id("cont"));
}

}
