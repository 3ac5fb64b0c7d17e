/*
 * Decides who is logged in and who may write a user's card, and replaces a typed password in the
 * card by a random token. For a login, claim_in puts the name and password from a request beside
 * the stored hash, and authenticate takes up the outcome from call.proven_user. The session then
 * keeps that hash as confirmed. guard_user relies on these confirmed hashes when a card is to be
 * written, and stores the hash of a new password in the file, apart from the card.
 */
#include "database/users.h"

#include "database/door.h"
#include "database/marks.h"
#include "database/network/door_codes.h"
#include "database/program.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>

namespace database {

static constexpr std::size_t name_place = 26;
static constexpr std::size_t name_length = 40;
static constexpr std::size_t password_place = 66;
static constexpr std::size_t password_length = 16;

static OwnedArchive users()
{
    return shared_by_all(id("TBPU"));
}

// What a person typed, without the filling of its field.
static std::string_view typed(std::string_view text)
{
    // Without a zero, find gives npos and substr takes the whole field, so both zeros and trailing
    // blanks count as filling.
    return trim_end(text.substr(0, text.find('\0')));
}

bool is_administrator(ConstBytes user)
{
    return text_at(user, name_place, 1) == "*";
}

bool passwords_are_on(CompanyFile& file)
{
    return file.setting("passwords") != 0;
}

// For a remote session the confirmed hash must still be the stored one, so a password changed
// elsewhere ends the confirmation. For a local session it is enough that the user was confirmed
// once.
bool has_confirmed(CompanyFile& file, const Session& session, std::int32_t user)
{
    const auto given = session.confirmed.find(user);
    return given != session.confirmed.end()
        && (!session.is_remote() || given->second.contains(file.password(user)));
}

// Letters, digits and signs, never a blank.
static void put_token(std::vector<std::byte>& record)
{
    const auto token = std::span(record).subspan(password_place, password_length);
    fill_at_random(token);
    // Maps each byte to the 94 visible ASCII signs from 33 to 126: a 200 gives 200 % 94 = 12, and
    // 33 + 12 = 45 is a hyphen.
    for (std::byte& letter : token)
        letter = static_cast<std::byte>('!' + std::to_integer<int>(letter) % 94);
}

// A person changes his own password, an administrator everything.
static bool may_write(
    const Call& call, std::int32_t user, const std::vector<std::byte>* old, ConstBytes record)
{
    if (call.session.administrator || !passwords_are_on(call.file))
        return true;
    // Without an old card it is a new or a removed one, which is left to administrators while
    // passwords are on. This test also has to stand before the comparison, which reads the old
    // card.
    if (!old || user != call.session.user || !has_confirmed(call.file, call.session, user))
        return false;
    // The name, bytes 26 to 65, and everything from byte 82 on must be unchanged, with the
    // password field in between left free.
    return std::ranges::equal(
               ConstBytes(*old).subspan(name_place, name_length), record.subspan(name_place, name_length))
        && std::ranges::equal(ConstBytes(*old).subspan(password_place + password_length),
            record.subspan(password_place + password_length));
}

// A check stores nothing. The first attempt to write ends here, and is repeated with the hash.
static std::string hash_for(Call& call, const std::string& password)
{
    Session& session = call.session;
    if (!is_write(call.ask.operation))
        return "-";
    // The first attempt leaves the password in the session and ends with write_refused. When the
    // write is repeated, hash_of_new_password is filled and the write goes on with it.
    if (session.hash_of_new_password.empty()) {
        session.new_password = password;
        Kt2ExcLeave(code::write_refused, 0);
    }
    return session.hash_of_new_password;
}

// Changes the record in place: afterwards its password field holds the old token, a new one or
// filling, and the mark tells whether there is a password behind it. Refusals leave by an
// exception, so the caller must not store the card then.
void guard_user(
    Call& call, std::int32_t user, const std::vector<std::byte>* old, std::vector<std::byte>& record)
{
    if (!may_write(call, user, old, record))
        Kt2ExcLeave(code::not_permitted, 0);
    const auto given = text_at(record, password_place, password_length);
    const auto shown = old ? text_at(*old, password_place, password_length) : std::string_view {};
    const bool had_password = old && is_marked(*old, Mark::password_is_token);
    const bool needs_password = is_administrator(record) && passwords_are_on(call.file);
    // A field that carries the mark, or still shows the old token, means that the password wasn't
    // touched. The field and the mark are then restored from the old card; a new card gets blanks
    // and no mark.
    if (is_marked(record, Mark::password_is_token) || (had_password && given == shown)) {
        if (needs_password && !had_password)
            Kt2ExcLeave(code::administrator_needs_password, 0);
        // A copied card brings another user's token along.
        std::fill_n(record.begin() + password_place, password_length, std::byte {' '});
        if (old)
            std::copy_n(old->begin() + password_place, password_length, record.begin() + password_place);
        set_mark(record, Mark::password_is_token, had_password);
        return;
    }
    // While passwords are off may_write lets everybody through, so an existing password is guarded
    // here once more.
    if (had_password && !call.session.administrator && !has_confirmed(call.file, call.session, user))
        Kt2ExcLeave(code::not_permitted, 0);
    const std::string password(typed(given));
    if (password.empty() && needs_password)
        Kt2ExcLeave(code::administrator_needs_password, 0);
    const std::string hash = password.empty() ? "" : hash_for(call, password);
    call.file.store_password(user, hash);
    // A new hash would otherwise end the confirmation of the session that has just changed the
    // password.
    if (call.session.confirmed.contains(user))
        call.session.confirmed[user].insert(hash);
    if (!password.empty())
        put_token(record);
    set_mark(record, Mark::password_is_token, !password.empty());
}

void forget_user(Call& call, std::int32_t user)
{
    // User 1 can't be removed, not even by an administrator.
    if (!may_write(call, user, nullptr, {}) || user == 1)
        Kt2ExcLeave(code::not_permitted, 0);
    call.file.store_password(user, "");
}

// 0 = nobody has that name.
static std::int32_t find_user(CompanyFile& file, std::string_view name)
{
    const std::string wanted = folded(typed(name));
    std::int32_t user = 0;
    // The search stops at the first match, as the callback then returns true. The user's number is
    // in the first four bytes of the card.
    file.any_record(users(), [&](ConstBytes record) {
        if (folded(typed(text_at(record, name_place, name_length))) == wanted)
            user = load_little<std::int32_t>(record.data());
        return user != 0;
    });
    return user;
}

// The name comes in 40 characters, the password after it.
Claim claim_in(CompanyFile& file, const Session& session, ConstBytes data)
{
    if (data.size() < name_length)
        Kt2ExcLeave(bad_argument, 0);
    // An unknown name still makes a claim, with user 0, and is not refused here.
    const std::int32_t user = find_user(file, text_at(data, 0, name_length));
    return {user, file.password(user),
        std::string(typed(text_at(data, name_length, data.size() - name_length))), session.visitor.address,
        !session.is_remote() || session.visitor.is_own};
}

// Who is kept to one company is there from his first request on.
std::int32_t authenticate(Call& call)
{
    // A negative number is an error code from the check of the claim and is passed on as the
    // answer.
    const std::int32_t user = call.proven_user;
    if (user < 0)
        return user;
    const auto record = call.file.record(users(), user);
    if (!record)
        return code::wrong_password;
    Session& session = call.session;
    if (!session.logged_in && session.is_remote() && !has_place_for_client(call.engine, session.most_clients))
        return code::user_at_limit;
    // This and the tests around it must run before logged_in is set. A limit of 0 gives company 1,
    // a limit of 3 gives company 3; a later login in the same session leaves the company alone.
    if (!session.logged_in)
        session.company = std::max(1, company_limit(call.file, user));
    // A second login confirms another user without changing who the session works as, unless it
    // had no user yet.
    if (!session.logged_in || session.user == 0)
        session.user = user;
    session.logged_in = true;
    session.confirmed[user].insert(call.file.password(user));
    session.permits = {};  // the next request renews them
    call.answer.record = user;
    return 0;
}

std::int32_t needs_user_name(Call& call)
{
    return passwords_are_on(call.file) ? 0 : passwords_off;
}

// They are worth nothing while somebody can become the administrator without one.
std::int32_t set_password_mode(Call& call)
{
    if (!call.session.administrator)
        return code::not_permitted;
    const bool on = call.ask.value != 0;
    // Looks for an administrator without a stored password; a single one is enough to keep
    // passwords from being turned on.
    const auto lacks_password = [&](ConstBytes record) {
        return is_administrator(record)
            && call.file.password(load_little<std::int32_t>(record.data())).empty();
    };
    if (on && call.file.any_record(users(), lacks_password))
        return code::administrator_needs_password;
    call.file.store_setting("passwords", call.ask.value != 0);
    return 0;
}

// With passwords on, a session can only name the user it already has; another one has to come in
// through authenticate. With passwords off any user may be chosen.
std::int32_t set_user(Call& call)
{
    const std::int32_t user = call.ask.record;
    if (passwords_are_on(call.file) && user != call.session.user)
        return code::not_permitted;
    call.session.user = user;
    begin_work(call.engine, call.session);
    tell_of_clients();
    return 0;
}

}
