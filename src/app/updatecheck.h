#pragma once

#include <QNetworkAccessManager>

class QNetworkReply;

/// Asks the maker whether there is a newer version of the program.
class UpdateCheck : public QObject
{
    Q_OBJECT

public:
    explicit UpdateCheck(QObject *parent = nullptr);

    /// At the start of the program: asks if the user wants that and the last time is long enough
    /// ago. Tells the user only of a newer version.
    void checkForAutomaticUpdate();
    /// For the menu command: always tells how it ended.
    void sltHelpCheckForUpdates();

private:
    void request(bool automatic);
    void sltUpdateReplyGrows();
    void sltUpdateReplyFinished();
    void showResult(const QByteArray &answer);

    QNetworkAccessManager m_network;
    QNetworkReply *m_pReply = nullptr;
    bool m_bAutomatic = false;
};
