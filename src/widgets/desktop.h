#pragma once

class QUrl;

/// What other programs of the user's desktop do for this one.
namespace Desktop {

/// Opens a page or a folder, and tells the user when that is impossible.
void open(const QUrl &url);

} // namespace Desktop
