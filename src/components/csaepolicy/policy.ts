/** The text of the child safety standards. */
import { html, nothing } from "../../ui/html";

export const policy = (name: string, support: string, isPage: boolean) => html`
  <h1 class="${isPage ? "page-title" : nothing}">${name}: child protection and safety standards</h1>
  <p>
    ${name} does not tolerate the sexual abuse or exploitation of children in any form. These standards say what we do
    to keep children safe, and what everybody who uses ${name} has to keep to.
  </p>
  <p>
    They stand in line with the Children’s Online Privacy Protection Act (COPPA) of the United States and with the laws
    against child sexual abuse material in the countries where ${name} is used.
  </p>

  <h2>1. Data collection and privacy</h2>
  <p>
    ${name} is not made for children under 13, and we do not knowingly collect their personal data. If we learn that an
    account belongs to a younger child, we take what we hold of it out of our services.
  </p>

  <h2>2. Monitoring and reporting</h2>
  <p>
    Every post, comment and profile can be reported from its menu, under a reason of its own for harm to children.
    Moderators look at these reports before all others.
  </p>

  <h2>3. Content moderation</h2>
  <p>
    Material that shows or encourages the abuse of children is taken out of ${name}’s feeds, search and servers as soon
    as it is found, and the accounts behind it are blocked.
  </p>

  <h2>4. Rules for everybody</h2>
  <p>
    There is zero tolerance for child sexual abuse material, grooming, sexualised pictures or descriptions of minors,
    and for links to any of these. One violation is enough to lose the account’s place in ${name}.
  </p>

  <h2>5. Security audits</h2>
  <p>We regularly check our software, our servers and our moderation for gaps that could put children at risk.</p>

  <h2>6. Training</h2>
  <p>
    Everybody in our team who handles reports learns to recognise abuse and exploitation, to act on it at once, and to
    do so without spreading the material any further.
  </p>

  <h2>7. Working with the authorities</h2>
  <p>
    We report child sexual abuse material to the authorities in charge, keep what they need as evidence and answer their
    lawful requests.
  </p>

  <h2>Contact</h2>
  <p>
    Please tell us about anything that could harm a child.
    ${support ? html`Write to <a href="mailto:${support}" external>${support}</a>.` : nothing}
  </p>

  <h2>In short</h2>
  <p>
    The safety of children comes before everything else in ${name}. We review these standards as the law and our product
    change.
  </p>
`;
