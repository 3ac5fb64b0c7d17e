#include "norvo/tables/users.h"

#include "database/marks.h"
#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "norvo/tables/user_rights.h"
#include "records/TBPU.h"

#include <algorithm>

namespace norvo {

using namespace TBPU;
using namespace TBPU::FM01;

static std::optional<std::string> (*ask_new_password)() = nullptr;

void install_password_question(std::optional<std::string> (*ask)())
{
    ask_new_password = ask;
}

void store_new_password(std::span<std::byte> user, std::string_view password)
{
    store_text(TBPU::PUPW.in(user), password);
    set_mark(user, database::Mark::password_is_token, false);
}

namespace {

constexpr std::int32_t blank_key = -2019;
constexpr std::int32_t no_such_code = -2015;
constexpr int name_key = 2;

class User final : public CardLogic {
public:
    void rules(Rules& table) override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    void to_card() override;
    void locked() override { set_editable(true); }
    void command(Code object, int button) override;
    bool keeps_notes() const override { return true; }
    std::string own_notes() const override;

private:
    void set_editable(bool value);
    void show_limits();
    std::int32_t copy_rights();
    void choose_password();

    UserRights rights = all_rights();
    std::int32_t company = 0;  // the only one he may enter; 0 = all
    std::optional<std::string> new_password;
    bool editable = false;
};

bool is_company_limit(const FieldOption& option)
{
    return option.archive == id("AZIE") && option.field == id("AZIE");
}

}

void User::rules(Rules& r)
{
    r.required(PUUT, blank_key).unique(PUUT, database::code::key_present, name_key);
    r.on({}, [this](CardLogic&) { show_limits(); });
    r.changed(AZIE, [this](CardLogic&) -> std::int32_t {
        const std::int64_t wanted = number(AZIE);
        if (wanted < 0 || wanted > std::max(1, numinfile_from_status(id("TBUT"))))
            return no_such_code;
        company = static_cast<std::int32_t>(wanted);
        return 0;
    });
    r.changed(COPY, [this](CardLogic&) { return copy_rights(); });
}

// The first user is the administrator by whose name privileged commands ask.
void User::show_limits()
{
    allow({PUNU}, false);
    allow({PUUT}, card->id() != 1);
    set_number(AZIE, company);
}

void User::set_editable(bool value)
{
    constexpr std::uint32_t show_rights = 1;
    constexpr std::uint32_t password = 2;
    editable = value;
    press(id("xbut"), value ? show_rights | password : show_rights);
}

// ---- Between record and form

void User::new_card(bool copy)
{
    static constexpr std::size_t last_user = 60;
    if (!copy) {
        rights = all_rights();
        company = 0;
    }
    new_password.reset();
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); !read.ok())
        Kt2Err(read, id("CMMN"), {}, 0);
    set_number(PUNU, load_little<std::int32_t>(&zrt_udp.common[last_user]) + 1);
    set_editable(true);
}

// A copy takes over what was shown; its number and password are its own.
void User::to_form(bool copy)
{
    new_password.reset();
    set_editable(false);
    if (copy)
        return;
    rights = all_rights();
    read_operations(card->bytes(), rights);
    rights.fields = read_field_options(card->number());
    const auto limit = std::ranges::find_if(rights.fields, is_company_limit);
    company = limit == rights.fields.end() ? 0 : limit->option;
    std::erase_if(rights.fields, is_company_limit);
}

void User::to_card()
{
    write_operations(rights, card->bytes());
    if (new_password)
        store_new_password(card->bytes(), *new_password);
}

// Entries of one archive lie together.
std::string User::own_notes() const
{
    std::vector<FieldOption> options = rights.fields;
    std::ranges::stable_sort(options, {}, &FieldOption::archive);
    if (company > 0)
        options.push_back({id("AZIE"), id("FM01"), id("AZIE"), company});
    std::string stored;
    for (const FieldOption& option : options) {
        std::array<std::byte, 16> entry {};
        store_little<Code>(&entry[0], option.archive);
        store_little<Code>(&entry[4], option.form);
        store_little<Code>(&entry[8], option.field);
        store_little<std::int32_t>(&entry[12], option.option);
        stored.append(reinterpret_cast<const char*>(entry.data()), entry.size());
    }
    return stored;
}

// ---- What the person does

// A number that nobody has changes nothing.
std::int32_t User::copy_rights()
{
    if (number(COPY) <= 0)
        return 0;
    const auto other = record_with_key(id("TBPU"), value(COPY));
    if (other.empty())
        return 0;
    read_operations(other, rights);
    changed = true;
    return 0;
}

void User::choose_password()
{
    const auto chosen = ask_new_password ? ask_new_password() : std::nullopt;
    if (!chosen)
        return;
    new_password = chosen;
    changed = true;
    set_text(PUKW, std::string(chosen->empty() ? 0 : 8, '*'));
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
