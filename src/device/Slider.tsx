interface SliderProps {
  /** The name for screen readers. */
  label: string;
  value: number;
  onChange: (value: number) => void;
  min: number;
  max: number;
  step: number;
  color: string;
}

/** Chooses a number by dragging, or with the arrow keys. */
export const Slider = ({ label, value, onChange, color, ...range }: SliderProps) => (
  <input
    type="range"
    aria-label={label}
    value={value}
    onChange={event => onChange(event.target.valueAsNumber)}
    {...range}
    style={{ width: '100%', height: 32, margin: 0, accentColor: color }}
  />
);
