// Members: the program's functions as a tree, each with a procedure and at most one window.
#include "kt4/windows/record.h"

#include <algorithm>

using namespace windows;

static ProcedureTable procedures;
static std::vector<forms::Member> members;
static constexpr int root = 1;
static constexpr int opens_window = 2;  // the class

static const forms::Member* find_member(int number)
{
    const auto found = std::ranges::find(members, number, &forms::Member::number);
    return found == members.end() ? nullptr : &*found;
}

static RecordHandle record_of(int member)
{
    const auto& open = open_windows();
    const auto found = std::ranges::find_if(
        open, [=](const auto& record) { return record->member == member && !record->closed; });
    return member && found != open.end() ? *found : nullptr;
}

Window* member_window(int member)
{
    const RecordHandle record = record_of(member);
    return record ? record->window.get() : nullptr;
}

WMRecord* member_record(int member)
{
    return record_of(member).get();
}

Code member_id(int member)
{
    const forms::Member* found = find_member(member);
    return found ? found->id : 0;
}

// ---- The tree

Result MBInit(const ProcedureTable& table)
{
    procedures = table;
    members = {{.number = root, .father = 0, .id = id("APPL"), .procedure = -1, .basic_class = 0}};
    return 0;
}

Result MBLoadMembers(std::int32_t number)
{
    std::vector<forms::Member> loaded;
    if (const Result result = forms::load(id("MEMB"), number, forms::read_members, loaded); result < 0)
        return result;
    members = std::move(loaded);
    return 0;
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
        if (std::ranges::find(members, wanted | added, &forms::Member::id) == members.end())
            return wanted | added;
    }
    return 0;
}

Result MBNewMember(const forms::Member& member)
{
    if (member.father && !find_member(member.father))
        return bad_argument;
    forms::Member added = member;
    added.id = unique_id(member.id);
    if (!added.id)
        return already_exists;
    added.number = members.empty() ? root : std::ranges::max(members, {}, &forms::Member::number).number + 1;
    members.push_back(added);
    return added.number;
}

static std::vector<int> sons_of(int father)
{
    std::vector<int> sons;
    for (const forms::Member& member : members) {
        if (member.father == father && member.number != father)
            sons.push_back(member.number);
    }
    return sons;
}

bool MBRemoveMember(int member)
{
    if (!find_member(member))
        return false;
    for (const int son : sons_of(member))
        MBRemoveMember(son);
    if (const RecordHandle record = record_of(member))
        close_window(*record);
    std::erase_if(members, [=](const forms::Member& other) { return other.number == member; });
    return true;
}

// ---- Messages

static bool ends_the_way(std::int32_t answer)
{
    return answer & 0x0FFFFFFF;
}

static std::int32_t call(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const forms::Member* found = find_member(member);
    if (!found)
        return 0;
    const int place = found->procedure;
    const MBProc procedure = place >= 0 && static_cast<std::size_t>(place) < procedures.members.size()
        ? procedures.members[static_cast<std::size_t>(place)]
        : nullptr;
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
    std::int32_t answer = 0;
    for (const int son : sons_of(member)) {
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
    open_window(window, nullptr, window_procedure(window.procedure), member, member);
}

static std::int32_t close_member(int member, std::intptr_t data)
{
    const RecordHandle record = record_of(member);
    if (!record)
        return 0;
    if (const std::int32_t refused = tell(*record, 0, WMMessage::may_close, 0, data))
        return refused;
    close_window(*record);
    return 0;
}

std::int32_t MBDefaultClassProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const forms::Member* found = find_member(member);
    if (!found || found->basic_class != opens_window)
        return 0;
    switch (message) {
    case MBMessage::open:
        open_member(member, parameter, data);
        return 0;
    case MBMessage::close:
        return close_member(member, data);
    case MBMessage::select:
        if (Window* window = member_window(member))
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
