#pragma once

#include <QWidget>

#include <functional>

class QCheckBox;
class QComboBox;
class QFormLayout;
class QLineEdit;
class QSettings;
class QSpinBox;

/// A page of the settings dialog: sections of fields, each of which shows one setting and writes it
/// back. A field has "group/key" as its object name.
class SettingsPage final : public QWidget
{
    Q_OBJECT

public:
    /// The text of an entry, and the number that is stored for it.
    using Choices = QList<std::pair<QString, int>>;

    explicit SettingsPage(QWidget *parent = nullptr);

    /// The fields that follow stand below the heading and belong to the group of settings.
    void addSection(const QString &heading, QLatin1StringView group);
    QCheckBox *addSwitch(const QString &text, QLatin1StringView key, bool defaultValue);
    QSpinBox *addNumber(const QString &label, QLatin1StringView key, int defaultValue);
    QComboBox *addChoice(const QString &label, QLatin1StringView key, const Choices &choices,
                         int defaultValue);
    QLineEdit *addText(const QString &label, QLatin1StringView key);
    void addFile(const QString &label, QLatin1StringView key);
    /// For a field that its owner fills and stores.
    void addRow(const QString &label, QWidget *field);
    /// The same with the field below its label.
    void addWideRow(const QString &label, QWidget *field);

    void store(QSettings &settings) const;

private:
    /// Returns the stored value.
    QVariant bind(QWidget *field, QLatin1StringView key, const QVariant &defaultValue,
                  const std::function<QVariant()> &value);

    QFormLayout *m_pLayout;
    QString m_strGroup;
    QList<std::pair<QString, std::function<QVariant()>>> m_lstValues;
};
