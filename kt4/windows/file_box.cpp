/*
 * Gives the platform's dialogs the program's table of file types as a filter, and brings their
 * optional answers into one form: a cancelled dialog becomes an empty path.
 */
#include "kt4/windows/file_box.h"

#include "kt4/base/text.h"
#include "kt4/platform/save_dialog.h"

#include <algorithm>

static platform::FileFilter filter_for(const FileExtTable& types)
{
    platform::FileFilter filter;
    for (const FileType& type : types) {
        add_to_list(filter.title, type.description);
        // The table's own extension wins, an empty one is looked up by type. The dot is added
        // here: "txt" becomes ".txt".
        filter.endings.push_back(
            '.' + (type.extension.empty() ? extension_of_type(type.type) : type.extension));
    }
    return filter;
}

FileSpec WPU_GetFileBox(const FileExtTable& types, std::string_view prompt, std::string_view start)
{
    return platform::ask_open_file(prompt, filter_for(types), start).value_or(FileSpec());
}

FileSpec choose_folder(std::string_view prompt, std::string_view start)
{
    FileSpec folder = platform::ask_folder(prompt, start).value_or(FileSpec());
    // An empty path stays empty, or a cancelled dialog would look like the root folder.
    if (!folder.empty() && !folder.ends_with('/'))
        folder += '/';
    return folder;
}

FileSpec WPU_PutFileBox(const FileExtTable& types, std::string_view prompt, std::string_view name,
    const std::function<bool()>& is_over)
{
    return platform::ask_save_file(prompt, filter_for(types), name, is_over).value_or(FileSpec());
}
