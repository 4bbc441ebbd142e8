#pragma once

#include <QByteArray>
#include <QWidget>

#include <optional>

class QLineEdit;
class QRadioButton;

/// A ByteString as Latin-1 text or in Base64, typed or taken from a file.
class DialogWidgetByteString : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetByteString(QWidget *parent = nullptr);

    /// Until the user edits the text, also the bytes that the plain form cannot show.
    [[nodiscard]] QByteArray byteString() const;
    void setByteString(const QByteArray &bytes);
    /// Whether the text is Latin-1, or Base64, as its form says.
    [[nodiscard]] bool isValid() const;

signals:
    /// Also for the setter, and for a change of the form.
    void byteStringEdited();

private:
    void sltBase64Selected(bool selected);
    void sltTextEdited();
    void sltFromFile();

    [[nodiscard]] QByteArray bytesInForm(bool base64) const;

    QRadioButton *m_pBase64;
    QLineEdit *m_pText;
    std::optional<QByteArray> m_unchangedBytes = QByteArray();
};
