// Members: the program's functions as a tree, each with a procedure and at most one window.
#include "kt4/windows/record.h"

#include <algorithm>
#include <map>

using namespace windows;

static ProcedureTable procedures;
static std::map<int, MBMember> members;  // by number: sons stand behind each other as they came
static constexpr int root = 1;
static constexpr int opens_window = 2;  // the class

const MBMember* MBMemberPtr(int number)
{
    static const MBMember nobody;
    const auto found = members.find(number);
    return found == members.end() ? &nobody : &found->second;
}

std::uint32_t MBGetFlags(int number, std::uint32_t mask)
{
    const MBMember& member = *MBMemberPtr(number);
    return mask
        & (member.flags | (member.wm ? member_flag::window_open : 0)
            | (member.wm && member.wm->modified ? member_flag::modified : 0));
}

void windows::tell_member(int number, WMRecord* record)
{
    const auto found = members.find(number);
    if (found == members.end())
        return;
    found->second.wm = record;
    found->second.window = record ? record->window.get() : nullptr;
}

static RecordHandle record_of(int member)
{
    return find(MBMemberPtr(member)->wm);
}

// ---- The tree

Result MBInit(const ProcedureTable& table)
{
    procedures = table;
    members = {{root, {.id = id("APPL")}}};
    return 0;
}

static MBProc member_procedure(int place)
{
    return place >= 0 && static_cast<std::size_t>(place) < procedures.members.size()
        ? procedures.members[static_cast<std::size_t>(place)]
        : nullptr;
}

Result MBLoadMembers(std::int32_t number)
{
    std::vector<forms::Member> loaded;
    if (const Result result = forms::load(id("MEMB"), number, forms::read_members, loaded); result < 0)
        return result;
    members.clear();
    for (const forms::Member& member : loaded)
        members[member.number] = {.father = member.father,
            .id = member.id,
            .basic_class = member.basic_class,
            .procedure = member_procedure(member.procedure)};
    return 0;
}

static bool is_taken(Code id)
{
    return std::ranges::any_of(members, [id](const auto& member) { return member.second.id == id; });
}

// 'ABC' and a character 0 become 'ABC' with 1, 2 and so on, the first that no member has.
static Code unique_id(Code wanted)
{
    Code free = 0;  // the bits that may change
    while (free != 0xFFFFFF && !(wanted & (free << 8 | 0xFF)))
        free = free << 8 | 0xFF;
    if (!free)
        return wanted;
    for (Code added = 1; added <= free; ++added) {
        if (!is_taken(wanted | added))
            return wanted | added;
    }
    return 0;
}

Result MBNewMember(int father, Code id, int basic_class, std::uint32_t flags, MBProc procedure)
{
    if (father && !members.contains(father))
        return bad_argument;
    const Code unique = unique_id(id);
    if (!unique)
        return already_exists;
    const int number = members.empty() ? root : members.rbegin()->first + 1;
    members[number] = {
        .father = father, .id = unique, .basic_class = basic_class, .procedure = procedure, .flags = flags};
    return number;
}

static std::vector<int> sons_of(int father)
{
    std::vector<int> sons;
    for (const auto& [number, member] : members) {
        if (member.father == father && number != father)
            sons.push_back(number);
    }
    return sons;
}

bool MBRemoveMember(int member)
{
    if (!members.contains(member))
        return false;
    for (const int son : sons_of(member))
        MBRemoveMember(son);
    if (const RecordHandle record = record_of(member))
        close_window(*record);
    members.erase(member);
    return true;
}

// ---- Messages

static bool ends_the_way(std::int32_t answer)
{
    return answer & 0x0FFFFFFF;
}

static std::int32_t call(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    if (!members.contains(member))
        return 0;
    const MBProc procedure = MBMemberPtr(member)->procedure;
    return (procedure ? procedure : MBDefaultClassProc)(member, message, parameter, data);
}

std::int32_t MBExec(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const bool sons_first = message == MBMessage::close || message == MBMessage::may_close;
    std::int32_t answer = 0;
    if (!sons_first)
        answer = call(member, message, parameter, data);
    if (!ends_the_way(answer) && (sons_first || message == MBMessage::init))
        answer = MBExecSons(member, message, parameter, data);
    if (!ends_the_way(answer) && sons_first)
        answer = call(member, message, parameter, data);
    return answer;
}

std::int32_t MBExecSons(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    std::vector<int> sons = sons_of(member);
    if (message == MBMessage::close)  // who goes back to what he has typed finds the others as they were
        std::ranges::stable_partition(sons, [](int son) { return MBGetFlags(son, member_flag::modified); });
    std::int32_t answer = 0;
    for (const int son : sons) {
        answer = MBExec(son, message, parameter, data);
        if (ends_the_way(answer))
            break;
    }
    return answer;
}

// ---- What members do that leave it to their class

static WMExecProc window_procedure(int place)
{
    const auto window = static_cast<std::size_t>(place) - procedures.members.size();
    return place >= 0 && window < procedures.windows.size() ? procedures.windows[window] : nullptr;
}

static void open_member(int member, std::intptr_t parameter, std::intptr_t data)
{
    if (const RecordHandle record = record_of(member)) {
        record->window->to_front();
        return;
    }
    forms::WindowData window;
    if (parameter) {
        if (!data)
            return;
        window = *reinterpret_cast<const forms::WindowData*>(data);
    } else if (forms::load(id("WCDA"), static_cast<std::int32_t>(data), forms::read_window_data, window)
        < 0) {
        return;
    }
    if (const auto objects = window.descriptor ? WMLoad(window.descriptor) : forms::WindowDescriptor())
        open_window(*objects, window, window_procedure(window.procedure), member, member);
}

static std::int32_t close_member(int member, std::intptr_t data)
{
    const RecordHandle record = record_of(member);
    if (!record)
        return 0;
    record->window->to_front();  // what it asks is about what is seen, and who goes back goes there
    if (const std::int32_t refused = tell(*record, 0, WMMessage::may_close, 0, data))
        return refused;
    close_window(*record);
    if (MBGetFlags(member, member_flag::leaves_with_window))
        MBRemoveMember(member);
    return 0;
}

std::int32_t MBDefaultClassProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    if (MBMemberPtr(member)->basic_class != opens_window)
        return 0;
    switch (message) {
    case MBMessage::open:
        open_member(member, parameter, data);
        return 0;
    case MBMessage::close:
        return close_member(member, data);
    case MBMessage::select:
        if (Window* window = MBMemberPtr(member)->window)
            window->to_front();
        return 0;
    case MBMessage::move:
        if (const RecordHandle record = record_of(member))
            move_window(*record, *reinterpret_cast<const Rect*>(data));
        return 0;
    default:
        return 0;
    }
}
