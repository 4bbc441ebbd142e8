#pragma once

class QUrl;

/// What other programs of the user's desktop do for this one.
namespace Desktop {

/// Opens a page or a folder. When that is impossible, the log says so.
void open(const QUrl &url);

} // namespace Desktop
