#pragma once

#include <QProcess>

/// An X server of its own, without a window manager, and its keyboard.
class VirtualDisplay
{
public:
    explicit VirtualDisplay(const QProcessEnvironment &environment)
        : m_environment(environment)
    {
        m_server.start(QStringLiteral("Xvfb"),
                       QStringLiteral("-displayfd 1 -nolisten tcp -noreset").split(u' '));
        while (!m_server.canReadLine() && m_server.waitForReadyRead(patience)) {}
        m_environment.insert(QStringLiteral("QT_QPA_PLATFORM"), QStringLiteral("xcb"));
        m_environment.insert(QStringLiteral("DISPLAY"),
                             u':' + QString::fromLatin1(m_server.readLine().trimmed()));
    }
    ~VirtualDisplay()
    {
        m_server.terminate();
        m_server.waitForFinished();
    }
    Q_DISABLE_COPY_MOVE(VirtualDisplay)

    [[nodiscard]] bool isRunning() const { return m_server.state() == QProcess::Running; }
    /// For the programs that are to show themselves here.
    [[nodiscard]] QProcessEnvironment environment() const { return m_environment; }

    /// Waits for the window whose title matches, and gives it the keyboard.
    [[nodiscard]] bool focus(const QString &titlePattern) const
    {
        return xdotool(QStringLiteral("search --sync --onlyvisible --name").split(u' ')
                       << titlePattern << QStringLiteral("windowfocus")
                       << QStringLiteral("--sync"));
    }

    /// Such as "ctrl+s Down Return".
    [[nodiscard]] bool press(const QString &keys) const
    {
        return xdotool(QStringList(QStringLiteral("key")) + keys.split(u' '));
    }

private:
    static constexpr int patience = 60000;

    bool xdotool(const QStringList &arguments) const
    {
        QProcess tool;
        tool.setProcessEnvironment(m_environment);
        tool.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        tool.start(QStringLiteral("xdotool"), arguments);
        return tool.waitForFinished(patience) && tool.exitCode() == 0;
    }

    QProcess m_server;
    QProcessEnvironment m_environment;
};
