#pragma once

#include "nodeset/xmlelement.h"

#include <QByteArray>
#include <QString>

#include <memory>

struct _xmlDoc;

/// A parsed XML file.
///
/// Reading checks it against the schemas of NodeSet files in the same pass, so that a fault is
/// found at its true place. Entities are refused: no model needs them, and they can blow up a small
/// file or name other files.
class XmlDocument
{
public:
    enum class State { Unreadable, Malformed, Invalid, Valid };
    enum class Check { WellFormed, NodeSetSchema };

    /// Where the first fault stands and what it is.
    struct Fault
    {
        int line = 0;
        int column = 0;
        QString text;
    };

    XmlDocument() = default;

    [[nodiscard]] static XmlDocument read(const QString &fileName, Check check);
    [[nodiscard]] static XmlDocument parse(const QByteArray &content, Check check);

    [[nodiscard]] State state() const { return m_eState; }
    [[nodiscard]] const Fault &fault() const { return m_fault; }
    /// Writes the fault and its place to the log.
    void traceFault() const;
    /// Null unless the document is well-formed.
    [[nodiscard]] XmlElement root() const;
    [[nodiscard]] const QByteArray &content() const { return m_content; }

private:
    State m_eState = State::Unreadable;
    Fault m_fault;
    QByteArray m_content;
    std::shared_ptr<_xmlDoc> m_pDocument;
};
