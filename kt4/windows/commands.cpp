// Command lists: messages that a button or a list sends without code.
#include "kt4/windows/window.h"

void WMXCmdHandle(Window* window, WMRecord* record, std::int32_t list, int group)
{
    forms::CommandList commands;
    if (forms::load(id("WMCL"), list, forms::read_command_list, commands) < 0)
        return;
    for (std::size_t i = 0; i < commands.groups.size(); ++i) {
        if (commands.selective && static_cast<int>(i) + 1 != group)
            continue;
        for (const auto& step : commands.groups[i]) {
            for (const Code object : step.objects)
                WMSendMsg(window, record, object, static_cast<WMMessage>(step.message), 0, step.data);
        }
        if (group)  // a numbered call runs one group
            return;
    }
}
