#include "norvo/cards/dialog.h"

#include "kt4/windows/window.h"

namespace norvo {

void open_dialog(int member, int window)
{
    forms::WindowData data;
    if (const Result loaded = forms::load(id("WCDA"), window, forms::read_window_data, data); !loaded.ok()) {
        Kt2Err(loaded, id("WCDA"), std::to_string(window), 0);
        return;
    }
    data.flags |= window_data_flag::modal;
    MBExec(member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
}

}
