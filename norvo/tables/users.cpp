/*
 * Runs the card of a user: name, password, rights and the one company he may be kept to. to_form
 * and new_card fill the members, the buttons and lists of the form change them, and to_card writes
 * the operations and a new password into the record. Field options and the company limit go
 * another way, as notes that own_notes puts together. The limit travels there as one more field
 * option, which to_form takes out and own_notes adds again.
 */
#include "norvo/tables/users.h"

#include "common/errors.h"
#include "common/upkeep.h"
#include "database/marks.h"
#include "kt4/base/memory.h"
#include "kt4/files/keys.h"
#include "norvo/session/company_records.h"
#include "norvo/session/field_text.h"
#include "norvo/tables/user_rights.h"
#include "records/TBPU.h"

#include <algorithm>

namespace norvo {

using namespace TBPU;
using namespace TBPU::FM01;

// Null until the log-in installs it; choose_password then acts as if nothing had been chosen.
static std::optional<std::string> (*ask_new_password)() = nullptr;

void install_password_question(std::optional<std::string> (*ask)())
{
    ask_new_password = ask;
}

// The mark says that the field holds a token instead of a password. It must go when real text is
// put in, or the text would be taken for the token.
void store_new_password(std::span<std::byte> user, std::string_view password)
{
    store_text(TBPU::PUPW.in(user), password);
    set_mark(user, database::Mark::password_is_token, false);
}

namespace {

constexpr int name_key = 2;
constexpr std::int32_t first_user = 1;  // the administrator by whose name privileged commands ask

class User final : public CardLogic {
public:
    void rules(Rules& table) override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    void to_card() override;
    // to_form shows a card for reading; once the card is locked, rights and password may be
    // changed.
    void locked() override { set_editable(true); }
    void command(Code object, int button) override;
    std::int32_t check() override;
    std::int32_t may_delete(std::int32_t user) override
    {
        return user == first_user ? refusal::first_user_stays : 0;
    }
    bool keeps_notes() const override { return true; }
    std::string own_notes() const override;

private:
    void set_editable(bool value);
    void offer_names();
    void show_limits();
    std::int32_t copy_rights();
    void choose_password();
    void show_password(bool has_one);

    UserRights rights = all_rights();
    std::vector<std::int32_t> companies;  // as the form's lists offer them
    std::vector<std::int32_t> users;
    std::int32_t company = 0;  // the only one he may enter; 0 = all
    std::optional<std::string> new_password;
    bool editable = false;
};

// Such an entry isn't a right on a field: its option holds the id of the company.
bool is_company_limit(const FieldOption& option)
{
    return option.archive == id("AZIE") && option.field == id("AZIE");
}

// A list of forms with the names of all records, after a first line that stands for none. Answers their ids.
template <class Of>
std::vector<std::int32_t> offer(Code list, const char* first, const TypedField<Of, std::string>& name)
{
    std::vector<std::string> names {first};
    std::vector<std::int32_t> records {0};
    Record<Of> record;
    KeyEntry entry;
    for (int row = 1; ZRTGetData(Of::code, 1, data_nth, row, entry, record).ok(); ++row) {
        names.push_back(record[name]);
        records.push_back(BTGetReference(entry));
    }
    set_common_list(list, std::move(names));
    return records;
}

}

void User::rules(Rules& r)
{
    r.required(PUUT, refusal::code_missing).unique(PUUT, database::code::key_present, name_key);
    r.on({}, [this](CardLogic&) { show_limits(); });
    r.changed(AZIE, [this](CardLogic&) -> std::int32_t {
        // With nothing chosen, 0 - 1 becomes a huge unsigned number and is refused by the same
        // test as a place past the end.
        const auto place = static_cast<std::size_t>(number(AZIE) - 1);
        if (place >= companies.size())
            return refusal::not_in_table;
        company = companies[place];
        return 0;
    });
    r.changed(COPY, [this](CardLogic&) { return copy_rights(); });
}

void User::offer_names()
{
    companies = offer(id("lazu"), "Tutte", TBUT::UTDE);
    users = offer(id("lute"), "Nessuno", TBPU::PUUT);
}

void User::show_limits()
{
    allow({PUNU}, false);
    allow({PUUT}, card->id() != first_user);
    const auto limit = std::ranges::find(companies, company);
    set_number(AZIE, limit == companies.end() ? 0 : limit - companies.begin() + 1);
    if (number(COPY) == 0)
        set_number(COPY, 1);
}

void User::set_editable(bool value)
{
    constexpr std::uint32_t show_rights = 1;
    constexpr std::uint32_t password = 2;
    editable = value;
    // The button for rights stays usable on a card open for reading, since command then shows them
    // without letting them be changed.
    press(id("xbut"), value ? show_rights | password : show_rights);
}

// ---- Between record and form

void User::new_card(bool copy)
{
    offer_names();
    // A copy keeps the rights and company that the members still hold from the card shown before.
    if (!copy) {
        rights = all_rights();
        company = 0;
    }
    new_password.reset();
    // The common data are read again first, so that the next number follows the latest one: after
    // 7 comes 8.
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); !read.ok())
        Kt2Err(read, id("CMMN"), {}, 0);
    set_number(PUNU, common_data()[CMMN::last_user] + 1);
    set_editable(true);
}

// A copy takes over what was shown; its number and password are its own.
void User::to_form(bool copy)
{
    offer_names();
    new_password.reset();
    show_password(!copy && is_marked(card->bytes(), database::Mark::password_is_token));
    set_editable(false);
    // Leaving here keeps the rights of the card being copied; reading on would replace them.
    if (copy)
        return;
    // Starts from the full set because read_operations leaves alone what the record doesn't name,
    // and the last user's rights would show through.
    rights = all_rights();
    read_operations(card->bytes(), rights);
    rights.fields = read_field_options(card->number());
    const auto limit = std::ranges::find_if(rights.fields, is_company_limit);
    company = limit == rights.fields.end() ? 0 : limit->option;
    // The limit now lives in company. Left among the fields, it would be written twice by
    // own_notes.
    std::erase_if(rights.fields, is_company_limit);
}

// The password is touched only when a new one was chosen; otherwise the token in the record stays
// as it is.
void User::to_card()
{
    write_operations(rights, card->bytes());
    if (new_password)
        store_new_password(card->bytes(), *new_password);
}

// Nobody could give the first user back what he has taken from himself.
std::int32_t User::check()
{
    constexpr std::pair<Code, int> to_reach_users[]
        = {{id("PRIV"), right::create}, {TBPU::code, right::open | right::modify}};
    for (const auto& [operation, needed] : to_reach_users) {
        const auto own = std::ranges::find(rights.operations, operation, &Operation::code);
        // All needed bits must be there: with open but not modify, the first user is refused. An
        // operation missing from the list isn't held against him.
        if (card->id() == first_user && own != rights.operations.end() && (own->rights & needed) != needed)
            return refusal::first_user_shut_out;
    }
    return 0;
}

// Entries of one archive lie together.
std::string User::own_notes() const
{
    std::vector<FieldOption> options = rights.fields;
    std::ranges::stable_sort(options, {}, &FieldOption::archive);
    if (company > 0)
        options.push_back({id("AZIE"), id("FM01"), id("AZIE"), company});
    // The notes are the FieldOption structs just as they lie in memory, so a change to that struct
    // changes what is stored.
    return {reinterpret_cast<const char*>(options.data()), options.size() * sizeof(FieldOption)};
}

// ---- What the person does

// He keeps his own company. A colleague may have deleted the other one since he was offered.
std::int32_t User::copy_rights()
{
    const auto place = static_cast<std::size_t>(number(COPY) - 1);
    if (place == 0 || place >= users.size())
        return 0;
    Record<TBPU::Stored> other;
    if (!ZRTGetRecordFromRecID(TBPU::code, users[place], other).ok())
        return refusal::not_in_table;
    read_operations(other, rights);
    rights.fields = read_field_options(other[TBPU::PUNU]);
    std::erase_if(rights.fields, is_company_limit);
    changed = true;
    return 0;
}

void User::choose_password()
{
    const auto chosen = ask_new_password ? ask_new_password() : std::nullopt;
    // No answer means cancelled. An empty text is an answer: it is stored as the new password, and
    // the field then shows no stars.
    if (!chosen)
        return;
    new_password = chosen;
    changed = true;
    show_password(!chosen->empty());
}

// Not his: only that he has one.
void User::show_password(bool has_one)
{
    // Eight stars whatever the length, so the field doesn't give that away either.
    set_text(PUKW, std::string(has_one ? 8 : 0, '*'));
}

void User::command(Code object, int button)
{
    if (object != id("xbut"))
        return;
    if (button == 2)
        choose_password();
    else if (show_rights(rights, editable ? Purpose::change : Purpose::read))
        changed = true;
}

std::unique_ptr<CardLogic> new_user()
{
    return std::make_unique<User>();
}

}
